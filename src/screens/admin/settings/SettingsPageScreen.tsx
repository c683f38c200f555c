import { Redirect, useLocalSearchParams } from 'expo-router';

import { OnlineScreen } from '@/shell/OnlineScreen';

import { PageHost } from './PageHost';
import { useVisiblePages } from './pages';

export function SettingsPageScreen() {
  const { page: key } = useLocalSearchParams<{ page: string }>();
  const page = useVisiblePages().pages.find((entry) => entry.key === key);
  if (!page) return <Redirect href="/online/settings" />;
  return (
    <OnlineScreen title={page.label}>
      <PageHost page={page} />
    </OnlineScreen>
  );
}
