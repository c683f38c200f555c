import { FullSheet } from '@/kit/sheets/FullSheet';
import { SheetColumn } from '@/kit/sheets/SheetColumns';
import { Text } from '@/kit/Text';
import { CashOnlyPill } from '@/screens/pos/checkout/CashOnlyPill';
import { useConnectionChange } from '@/screens/pos/checkout/useConnectionChange';

interface OfflineOrderProps {
  subtitle: string;
  onClose: () => void;
  onConnectionChange: (online: boolean) => void;
}

/** Only the server knows what an account owes, and may still owe. */
export function OfflineOrder({ subtitle, onClose, onConnectionChange }: OfflineOrderProps) {
  useConnectionChange(() => false, onConnectionChange);
  return (
    <FullSheet
      visible
      title="Complete order"
      subtitle={subtitle}
      closeLabel="Back to cart"
      right={<CashOnlyPill />}
      onClose={onClose}
    >
      <SheetColumn>
        <Text color="color-warning">Offline: walk-in cash sales only. Remove the customer or reconnect.</Text>
      </SheetColumn>
    </FullSheet>
  );
}
