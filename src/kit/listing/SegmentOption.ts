import type { Tone } from '@/kit/theme/tones';

export interface SegmentOption {
  /** The empty text is the usual key of "All". */
  key: string;
  label: string;
  dot?: Tone;
  count?: number;
  /** Faded while it isn't chosen: there is nothing behind it. */
  dim?: boolean;
}
