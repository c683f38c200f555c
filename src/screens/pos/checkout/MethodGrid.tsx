import { PixelRatio } from 'react-native';

import type { PaymentMethod } from '@/client/register/sales';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { METHOD_TRAITS } from '@/rules/paymentMethodTypes';

interface MethodGridProps {
  methods: readonly PaymentMethod[];
  selected: PaymentMethod | undefined;
  onPick: (method: PaymentMethod) => void;
}

export function MethodGrid({ methods, selected, onPick }: MethodGridProps) {
  return (
    <ChoiceGroup
      label="Payment method"
      look="cards"
      perRow={PixelRatio.getFontScale() > 1 ? 2 : 3}
      options={methods.map(({ id, name, type }) => ({ value: id, label: name, hint: METHOD_TRAITS[type].hint }))}
      value={selected?.id ?? null}
      onChange={(id) => {
        const method = methods.find((other) => other.id === id);
        if (method) onPick(method);
      }}
    />
  );
}
