import type { ReactNode } from 'react';

import type { Tone } from '@/kit/theme/tones';

/** What the row of a page says in the phone's list. */
export interface PageSummary {
  text: string;
  badge?: { label: string; tone: Tone };
}

/** Reads what the summary needs only where the row is drawn. */
export interface PageSummaryProps {
  children: (summary: PageSummary) => ReactNode;
}
