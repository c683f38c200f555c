import { captureException, init, wrap } from '@sentry/react-native';
import type { ComponentType } from 'react';

import { safeBreadcrumb, safeCrash } from './crashPrivacy';

const dsn = process.env.EXPO_PUBLIC_CRASH_REPORT_DSN;

/** Sends nothing in a build without an address to report to. */
export function startCrashReporter(): void {
  if (!dsn) return;
  init({ dsn, sendDefaultPii: false, beforeBreadcrumb: safeBreadcrumb, beforeSend: safeCrash });
}

/** Lets the reporter tell where in the app a crash happened. */
export function withCrashReporter(Root: ComponentType): ComponentType {
  return dsn ? wrap(Root) : Root;
}

/** For what the app has caught, so that the reporter can't see it by itself. */
export function reportCrash(error: unknown): void {
  if (dsn) captureException(error);
}
