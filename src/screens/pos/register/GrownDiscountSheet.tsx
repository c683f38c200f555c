import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { peso } from '@/rules/fmt';
import { grownDiscounts, type GrownDiscount } from '@/screens/pos/cart/grownDiscounts';
import { useCartStore } from '@/screens/pos/cart/useCartStore';

import { ManagerPin } from './ManagerPin';

interface GrownDiscountSheetProps {
  visible: boolean;
  onApproved: (managerId: string | null) => void;
  onClose: () => void;
}

/** Asks for a manager's PIN again, because the cart has changed since the first time. */
export function GrownDiscountSheet({ visible, onApproved, onClose }: GrownDiscountSheetProps) {
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader title="Larger discount" subtitle="It needs a manager's PIN once more" onClose={onClose} />
      <Question onApproved={onApproved} onCancel={onClose} />
    </FormSheet>
  );
}

function Question(answers: { onApproved: (managerId: string | null) => void; onCancel: () => void }) {
  const lines = useCartStore((cart) => cart.lines);
  const discount = useCartStore((cart) => cart.discount);
  return <ManagerPin {...answers}>{grownDiscounts({ lines, discount }).map(growth).join('\n')}</ManagerPin>;
}

function growth({ name, product, from, to }: GrownDiscount): string {
  const what = product === null ? name : `${name} on ${product}`;
  return `${what} has grown from ${peso(from)} to ${peso(to)} since it was approved.`;
}
