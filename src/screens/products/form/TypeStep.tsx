/*
 * Offers the product types as cards and writes the picked one to the draft.
 */
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { StepCard } from '@/kit/fields/StepCard';
import { PRODUCT_TYPES } from '@/rules/productTypes';

import type { StepProps } from './StepProps';

const HINTS = {
  physical: 'Stocked & counted',
  service: 'Labor, consults',
  digital: 'Codes, licenses',
  bundle: 'Kit of items',
} as const;

export function TypeStep({ form: { draft, set } }: StepProps) {
  return (
    <StepCard n={1} title="What are you adding?" sub="Decides which steps below you need">
      <ChoiceGroup
        label="Product type"
        look="cards"
        value={draft.type}
        onChange={(type) => set({ type })}
        options={PRODUCT_TYPES.map(({ value, label }) => {
          // Types other than physical are locked, except the one the draft already has: for a
          // service draft, physical and service stay open while digital and bundle are tagged
          // SOON.
          const soon = value !== 'physical' && value !== draft.type;
          return { value, label, hint: HINTS[value], disabled: soon, tag: soon ? 'SOON' : undefined };
        })}
      />
    </StepCard>
  );
}
