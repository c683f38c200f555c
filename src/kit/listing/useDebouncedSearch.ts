import { useEffect, useEffectEvent, useState } from 'react';

const PAUSE_MS = 300;

interface DebouncedSearch {
  /** As typed. */
  q: string;
  setQ: (text: string) => void;
  /** The text to search for. It follows the typing after a pause. */
  search: string;
  clear: () => void;
}

/** `onCommit` is called with each new search, so that lists can go back to their first page. */
export function useDebouncedSearch({
  initial = '',
  onCommit,
}: { initial?: string; onCommit?: () => void } = {}): DebouncedSearch {
  const [q, setQ] = useState(initial);
  const [search, setSearch] = useState(initial.trim());

  const commit = useEffectEvent((text: string) => {
    if (text === search) return;
    setSearch(text);
    onCommit?.();
  });
  useEffect(() => {
    const pause = setTimeout(() => commit(q.trim()), PAUSE_MS);
    return () => clearTimeout(pause);
  }, [q]);

  const clear = () => {
    setQ('');
    setSearch('');
    onCommit?.();
  };
  return { q, setQ, search, clear };
}
