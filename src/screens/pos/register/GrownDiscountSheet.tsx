import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { peso } from '@/rules/fmt';
import type { GrownDiscount } from '@/screens/pos/cart/grownDiscounts';

import { ManagerPin } from './ManagerPin';

interface GrownDiscountSheetProps {
  /** The sheet is open while there are any. */
  grown: readonly GrownDiscount[];
  onApproved: (managerId: string | null) => void;
  onClose: () => void;
}

/** Asks for a manager's PIN again, because the cart or its prices have changed since the first time. */
export function GrownDiscountSheet({ grown, onApproved, onClose }: GrownDiscountSheetProps) {
  return (
    <FormSheet visible={grown.length > 0} onClose={onClose}>
      <SheetHeader title="Larger discount" subtitle="It needs a manager's PIN once more" onClose={onClose} />
      <ManagerPin onApproved={onApproved} onCancel={onClose}>
        {grown.map(growth).join('\n')}
      </ManagerPin>
    </FormSheet>
  );
}

function growth({ name, line, from, to }: GrownDiscount): string {
  const what = line ? `${name} on ${line.productName}` : name;
  return `${what} has grown from ${peso(from)} to ${peso(to)} since it was approved.`;
}
