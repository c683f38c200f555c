import { createContext } from 'react';

import type { IconType } from '@/kit/IconType';
import type { Tone } from '@/kit/theme/tones';

/** What the head of a settings page shows. */
export interface PageMeta {
  label: string;
  desc: string;
  icon?: IconType;
  tone?: Tone;
}

/** The settings screens provide it around each page. */
export const PageMetaContext = createContext<PageMeta | null>(null);
