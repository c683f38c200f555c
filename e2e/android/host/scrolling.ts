import { rectOf, send, type View } from './views';

/** What a scroll view has on the screen. A command may come before it has grown: MountItemDispatcher.kt. */
interface Scroll {
  y: number;
  room: number;
  content: number;
  /** Where it goes once there is anything in it: ReactScrollView.setPendingContentOffsets. */
  early?: number;
}

const scrolls = new WeakMap<object, Scroll>();

function scrollOf({ family }: View): Scroll {
  const scroll = scrolls.get(family) ?? { y: 0, room: 0, content: 0 };
  scrolls.set(family, scroll);
  return scroll;
}

/** React has drawn it, with more or less in it than before. */
export function drawScroll(view: View): void {
  const scroll = scrollOf(view);
  scroll.room = rectOf(view).height;
  scroll.content = rectOf(view.children[0]).height;
  const { early = scroll.y } = scroll;
  scroll.early = undefined;
  if (early > 0) scrollTo(view, early);
}

/** The app only hears of it when something has moved. */
export function scrollTo(view: View, wanted: number): void {
  const scroll = scrollOf(view);
  if (scroll.content === 0) scroll.early = wanted;
  const y = Math.max(0, Math.min(wanted, scroll.content - scroll.room));
  if (y === scroll.y) return;
  scroll.y = y;
  tellScroll(view, 'topScroll');
}

export function scrollBy(view: View, down: number): void {
  scrollTo(view, scrollOf(view).y + down);
}

export function tellScroll(view: View, event: string): void {
  const { y, room, content } = scrollOf(view);
  const { width } = rectOf(view);
  send(view, event, {
    contentOffset: { x: 0, y },
    contentSize: { width, height: content },
    layoutMeasurement: { width, height: room },
    velocity: { x: 0, y: 0 },
    responderIgnoreScroll: true,
  });
}

/** What would follow a finger. A list that fits leaves all moves to the app. */
export function scrollerAround(view: View): View | undefined {
  for (let at: View | undefined = view; at; at = at.family.parent) {
    const { room, content } = scrolls.get(at.family) ?? { room: 0, content: 0 };
    if (content > room && at.props.scrollEnabled !== false) return at;
  }
  return undefined;
}
