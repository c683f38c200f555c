import type { IconType } from '@/kit/IconType';

export interface ChoiceOption<Value extends string> {
  value: Value;
  label: string;
  /** Stands below the label of a card. Of a chip, it is only said. */
  hint?: string;
  /** Before the label of a segment or card. */
  icon?: IconType;
  /** A word in the corner of a card. */
  tag?: string;
  disabled?: boolean;
  /** Announced in place of the label. */
  spoken?: string;
}

export interface ChoiceProps<Value extends string> {
  options: readonly ChoiceOption<Value>[];
  /** Null, or what no option has, while nothing is chosen. */
  value: Value | null;
  onChange: (value: Value) => void;
}
