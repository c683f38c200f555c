import { useState } from 'react';

/** The record that somebody has opened, as its list has it by now: they may have opened it before the list was read again. */
export function useOpened<Item extends { id: string }>(rows: readonly Item[] = []) {
  const [opened, setOpened] = useState<Item | null>(null);
  return [rows.find(({ id }) => id === opened?.id) ?? opened, setOpened] as const;
}
