import { useEffect } from 'react';

import { changeDraft, discardDraft, isDirty, useUnsaved } from './drafts';

/** What is edited of a saved record. It outlives the page, and pages with the same key share it. */
export function useDraft<Values extends object>(key: string, saved: Values) {
  const draft = useUnsaved((drafts) => drafts[key]);
  const dirty = isDirty(draft, saved);

  useEffect(() => {
    if (draft && !dirty) discardDraft(key);
  }, [draft, dirty, key]);

  return {
    value: { ...saved, ...draft },
    set: (change: Partial<Values>) => changeDraft(key, saved, change),
    dirty,
    discard: () => discardDraft(key),
  };
}
