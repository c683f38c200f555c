import { useState } from 'react';

import { useListState } from '@/kit/listing/useListState';

import type { Period } from './period';
import type { SectionState } from './ReportModel';

/** The search, filters and page of a list. A new period starts at the first page. */
export function useReportList(period?: Period): SectionState {
  const list = useListState({ chip: '', kind: '' });
  const days = `${period?.from} ${period?.to}`;
  const [shownDays, setShownDays] = useState(days);
  if (shownDays !== days) {
    setShownDays(days);
    list.turnTo(1);
  }
  return list;
}
