import { FullSheet } from '@/kit/sheets/FullSheet';
import { SheetColumn } from '@/kit/sheets/SheetColumns';
import { Text } from '@/kit/Text';
import { CashOnlyPill } from '@/screens/pos/checkout/CashOnlyPill';
import { useLineChange } from '@/screens/pos/checkout/useLineChange';

interface OfflineOrderProps {
  subtitle: string;
  onClose: () => void;
  onLineChange: (online: boolean) => void;
}

/** What an account owes, and may still owe, only the server can say. */
export function OfflineOrder({ subtitle, onClose, onLineChange }: OfflineOrderProps) {
  useLineChange(() => false, onLineChange);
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
