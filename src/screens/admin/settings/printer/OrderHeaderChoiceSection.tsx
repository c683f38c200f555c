import { quietly, useWrite } from '@/client/cache/useWrite';
import { keepOrderHeaderChoice, useOrderHeaderChoice } from '@/client/settings/usePrinterProfile';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Section } from '@/kit/settings/Section';

/** Applies at once, because it isn't part of the printer's form. */
export function OrderHeaderChoiceSection() {
  const { data: offered = false } = useOrderHeaderChoice();
  const keep = useWrite(keepOrderHeaderChoice, [], quietly, 'Could not save');
  return (
    <Section title="Orders">
      <SwitchRow
        label="Let the cashier choose the order receipt header when printing"
        hint="Shows a header on/off choice when printing a delivery receipt. Choosing no header also removes the “not an official receipt” notice — so the receipt doesn’t identify the store."
        value={offered}
        onChange={keep.mutate}
      />
    </Section>
  );
}
