import { create } from 'zustand';

export type NoticeType = 'success' | 'error' | 'info';

/** A short message that shows above everything else and goes away by itself. */
export interface Notice {
  id: number;
  type: NoticeType;
  title: string;
  text?: string;
  /** No later try makes up for it. */
  stays?: boolean;
}

const SHOWN_MS: Record<NoticeType, number> = { success: 3500, info: 4500, error: 6500 };
const MOST_AT_ONCE = 3;
/** A timer that fires later than this has stood still with the app, behind a phone call or another app. */
const LATE_MS = 1000;

let lastId = 0;
let leastErrorMs = 0;

/** What shows now, oldest first. The kit's toast host draws it. */
export const useNotices = create<Notice[]>(() => []);

export function notify(type: NoticeType, title: string, text?: string, shownMs = SHOWN_MS[type]): void {
  show({ type, title, text }, shownMs);
}

/** Something is missing in a cart, in stock or in a record unless somebody reads this. */
export function warn(title: string, text?: string, shownMs = SHOWN_MS.error): void {
  show({ type: 'error', title, text, stays: true }, shownMs);
}

/** For people who need more time to press something. Only errors have a button. */
export function showErrorsFor(ms: number): void {
  leastErrorMs = ms;
}

/** The same words again take the place of the ones that still show. */
function show(said: Omit<Notice, 'id'>, shownMs: number): void {
  lastId += 1;
  const notice: Notice = { id: lastId, ...said };
  const { type, title, text } = notice;
  useNotices.setState((shown) => {
    const others = shown.filter((other) => other.type !== type || other.title !== title || other.text !== text);
    return withoutSurplus([...others, notice]);
  }, true);
  dismissAfter(type === 'error' ? Math.max(shownMs, leastErrorMs) : shownMs, notice.id);
}

/** Successes go first, except for the one that has just come. */
function withoutSurplus(notices: Notice[]): Notice[] {
  if (notices.length <= MOST_AT_ONCE) return notices;
  const least = notices.slice(0, -1).find(({ type }) => type === 'success') ?? notices[0];
  return notices.filter((notice) => notice !== least);
}

function dismissAfter(ms: number, id: number): void {
  const end = performance.now() + ms;
  setTimeout(() => {
    if (performance.now() - end < LATE_MS) dismissNotice(id);
    // Nobody has read it yet.
    else if (useNotices.getState().some((notice) => notice.id === id)) dismissAfter(ms, id);
  }, ms);
}

/**
 * A phone has room for two: the latest error, which whatever comes after it must not cover, and the latest other one,
 * unless an earlier one `stays`. Above its keyboard there is only room `forOne`.
 */
export function onPhone(notices: readonly Notice[], forOne = false): Notice[] {
  const error = notices.findLast(({ type }) => type === 'error');
  const others = forOne && error ? [] : notices.filter((notice) => notice !== error);
  const other = others.findLast(({ stays }) => stays) ?? others.at(-1);
  return notices.filter((notice) => notice === error || notice === other);
}

export function dismissNotice(id: number): void {
  useNotices.setState((shown) => shown.filter((notice) => notice.id !== id), true);
}

/** What was refused before is being tried again. */
export function dismissErrors(): void {
  for (const { id, type, stays } of useNotices.getState()) if (type === 'error' && !stays) dismissNotice(id);
}
