import type { IconType } from '@/kit/IconType';

export interface ChoiceOption<Value extends string> {
  value: Value;
  label: string;
  /** Shown below the label of a card. For a chip, only a screen reader reads it. */
  hint?: string;
  /** Shown before the label of a segment or card. */
  icon?: IconType;
  /** A word in the corner of a card. */
  tag?: string;
  disabled?: boolean;
  /** How a segment looks while it is chosen, instead of the usual fill. */
  chosenLook?: 'brand' | 'outlined';
  /** Announced instead of the label. */
  spoken?: string;
}

export interface ChoiceProps<Value extends string> {
  options: readonly ChoiceOption<Value>[];
  /** Null, or an id that no option has, while nothing is chosen. */
  value: Value | null;
  onChange: (value: Value) => void;
}
