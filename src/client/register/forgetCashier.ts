import { clearSession } from '@/client/session/storedSession';
import { isLocalBackend } from '@/rules/activeMode';

import { getOfflineStack } from './offlineStack';
import { pinSession } from './pins';

/** The app may be closed before a cashier is signed out: its next start then knows neither them nor their shift. */
export async function forgetCashier(): Promise<void> {
  if (isLocalBackend()) return;
  await clearSession();
  await pinSession((await getOfflineStack()).store, null);
}
