import type { Breadcrumb, ErrorEvent } from '@sentry/react-native';

const TOLD = new Set(['app.lifecycle', 'device.event', 'navigation', 'network.event', 'ui.lifecycle']);
const REQUESTS = new Set(['fetch', 'http', 'xhr']);

/**
 * The steps that led to a crash, but only harmless kinds: taps would reveal a PIN, and the console may contain
 * anything.
 */
export function safeBreadcrumb(breadcrumb: Breadcrumb): Breadcrumb | null {
  const { category = '', timestamp, data } = breadcrumb;
  if (!REQUESTS.has(category)) return TOLD.has(category) ? breadcrumb : null;
  const url = typeof data?.url === 'string' ? data.url.replace(/[?#].*/s, '') : undefined;
  return { type: 'http', category, timestamp, data: { url, method: data?.method, status_code: data?.status_code } };
}

/** The crash without requests and loose data; its texts name no key and no hash. */
export function safeCrash({ request: _request, extra: _extra, ...event }: ErrorEvent): ErrorEvent {
  return {
    ...event,
    message: event.message && safeText(event.message),
    exception: event.exception && {
      values: event.exception.values?.map((error) => ({ ...error, value: error.value && safeText(error.value) })),
    },
    breadcrumbs: event.breadcrumbs?.flatMap((breadcrumb) => safeBreadcrumb(breadcrumb) ?? []),
  };
}

function safeText(text: string): string {
  if (/\bpragma\s+\w*key\b|\battach\b.*\bkey\b/is.test(text)) return 'The error of a statement that holds a key.';
  return text.replace(/[\da-f]{32,}/gi, '…');
}
