import type { ReactNode } from 'react';

import type { Tone } from '@/kit/theme/tones';

/** The second line of a page's row in the phone's list. */
export interface PageSummary {
  text: string;
  badge?: { label: string; tone: Tone };
}

/** Runs its query only where the row is drawn. */
export interface PageSummaryProps {
  children: (summary: PageSummary) => ReactNode;
}
