import { createContext } from 'react';

import type { IconType } from '@/kit/IconType';
import type { Tone } from '@/kit/theme/tones';

/** The title and description at the top of a settings page. */
export interface PageMeta {
  label: string;
  desc: string;
  icon?: IconType;
  tone?: Tone;
}

/** Provided by the settings screens around each page. */
export const PageMetaContext = createContext<PageMeta | null>(null);
