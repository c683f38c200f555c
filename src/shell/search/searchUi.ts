import { create } from 'zustand';

interface Anchor {
  x: number;
  y: number;
  w: number;
  h: number;
}

interface SearchUi {
  /** As typed. */
  q: string;
  /** The text to search for. It follows the typing after a pause. */
  settled: string;
  /** The search is open. */
  focused: boolean;
  /** "all", or the type whose results show. */
  tab: string;
  /** How far down the arrow keys have moved. */
  steps: number;
  /** Enter was pressed and is waiting for the results. */
  entered: boolean;
  /** The position of the box in the window. */
  anchor: Anchor | null;
  setQ: (q: string) => void;
  settle: (text: string) => void;
  setFocused: () => void;
  setTab: (tab: string) => void;
  setAnchor: (anchor: Anchor) => void;
  move: (step: number) => void;
  enter: () => void;
  close: () => void;
}

const CLOSED = { q: '', settled: '', focused: false, tab: 'all', steps: 0, entered: false };

/** The state that the search box and its panel share. */
export const useSearchUi = create<SearchUi>()((set) => ({
  ...CLOSED,
  anchor: null,
  setQ: (q) => set({ q, focused: true, steps: 0, entered: false }),
  settle: (text) => set({ settled: text }),
  setFocused: () => set({ focused: true }),
  setTab: (tab) => set({ tab, steps: 0 }),
  setAnchor: (anchor) => set({ anchor }),
  move: (step) => set(({ steps }) => ({ steps: steps + step })),
  // Enter doesn't wait for the pause.
  enter: () => set(({ q }) => ({ entered: true, settled: q.trim() })),
  close: () => set(CLOSED),
}));
