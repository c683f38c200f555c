import type { ReactNode } from 'react';

import type { TenantSettings } from '@/client/settings/tenantSettings';
import { useTenant } from '@/client/settings/useTenant';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';

/** Draws a settings page once the workspace's settings have been read. */
export function TenantLoader({ children }: { children: (settings: TenantSettings) => ReactNode }) {
  const { data, error, isLoading, refetch } = useTenant();
  if (data) return children(data);
  if (isLoading) return <PageSkeleton />;
  return <ErrorState error={error} message="Could not load settings." onRetry={() => void refetch()} />;
}
