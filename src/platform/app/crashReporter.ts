import type { ComponentType } from 'react';

import { safeBreadcrumb, safeCrash } from './crashPrivacy';
import { restartAfterCrash } from './crashRestart';

const dsn = process.env.EXPO_PUBLIC_CRASH_REPORT_DSN;

// A fifth of the app's code. The bundler removes it from builds without an address to report to.
const reporter = process.env.EXPO_PUBLIC_CRASH_REPORT_DSN
  ? (require('@sentry/react-native') as typeof import('@sentry/react-native'))
  : null;

/** Sends nothing in a build without an address to report to. */
export function startCrashReporter(): void {
  // The reporter hears of a crash first, and passes it on.
  restartAfterCrash();
  reporter?.init({ dsn, sendDefaultPii: false, beforeBreadcrumb: safeBreadcrumb, beforeSend: safeCrash });
}

/** Lets the reporter tell where in the app a crash happened. */
export function withCrashReporter(Root: ComponentType): ComponentType {
  return reporter ? reporter.wrap(Root) : Root;
}

/** Who had a crash, and in which workspace. */
export function setCrashUser(user: { id: string; email: string } | null, tenant: string | null): void {
  reporter?.setUser(user);
  reporter?.setTag('tenant', tenant ?? undefined);
}

/** For what the app has caught, so that the reporter can't see it by itself. */
export function reportCrash(error: unknown): void {
  reporter?.captureException(error);
}
