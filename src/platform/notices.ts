import { create } from 'zustand';

export type NoticeType = 'success' | 'error' | 'info';

/** A short message that shows above everything else and goes away by itself. */
export interface Notice {
  id: number;
  type: NoticeType;
  title: string;
  text?: string;
}

const SHOWN_MS: Record<NoticeType, number> = { success: 3500, info: 4500, error: 6500 };
const MOST_AT_ONCE = 3;

let lastId = 0;

/** What shows now, oldest first. The kit's toast host draws it. */
export const useNotices = create<Notice[]>(() => []);

/** The same words again take the place of the ones that still show. */
export function notify(type: NoticeType, title: string, text?: string, shownMs = SHOWN_MS[type]): void {
  lastId += 1;
  const notice: Notice = { id: lastId, type, title, text };
  useNotices.setState((shown) => {
    const others = shown.filter((other) => other.type !== type || other.title !== title || other.text !== text);
    return [...others, notice].slice(-MOST_AT_ONCE);
  }, true);
  setTimeout(() => dismissNotice(notice.id), shownMs);
}

export function dismissNotice(id: number): void {
  useNotices.setState((shown) => shown.filter((notice) => notice.id !== id), true);
}

/** What was refused before is being tried again. */
export function dismissErrors(): void {
  for (const { id, type } of useNotices.getState()) if (type === 'error') dismissNotice(id);
}
