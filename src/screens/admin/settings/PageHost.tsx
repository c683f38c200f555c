import { PageMetaContext } from '@/kit/settings/PageMetaContext';

import type { SettingsPageEntry } from './pages';

export function PageHost({ page }: { page: SettingsPageEntry }) {
  return (
    <PageMetaContext value={page}>
      <page.Body />
    </PageMetaContext>
  );
}
