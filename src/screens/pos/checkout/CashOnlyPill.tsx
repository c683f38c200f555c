import WifiOff from 'lucide-react-native/icons/wifi-off';

import { Pill } from '@/kit/display/Pill';

/** What a checkout without a connection can take. */
export function CashOnlyPill() {
  return <Pill icon={WifiOff} label="Offline · cash only" tone="warning" />;
}
