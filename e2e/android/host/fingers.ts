import { later, nativeNow } from './engine';
import { fieldOf, select } from './fields';
import { endKeys, focusOn } from './focus';
import { scrollBy, scrollerAround, tellScroll } from './scrolling';
import { isInput, rectOf, send, type View } from './views';

/** How far a finger moves before a list follows it. */
const SLOP = 8;
/** The app takes two quick taps at about the same place for one. */
const SECOND_TAP_MS = 550;
const REACH = 50;
const FLING_MS = 300;

export type Point = readonly [x: number, y: number];

export interface Finger {
  identifier: number;
  x: number;
  y: number;
}

let fingers: Finger[] = [];
/** What the first finger has touched hears of all others, too: JSTouchDispatcher.kt. */
let target: View;
let began = 0;
/** The list that follows the finger. From then on, the app hears no more of it. */
let follower: View | undefined;
let lifted = { x: 0, y: 0, at: 0 };

/** How long a person still looks before touching the same place again. */
export function pauseBefore(view: View): number {
  const { x, y } = rectOf(view);
  const isNear = Math.hypot(x - lifted.x, y - lifted.y) < REACH;
  return isNear ? lifted.at + SECOND_TAP_MS - nativeNow() : 0;
}

/** Puts a finger on a view. */
export function touch(view: View, [left, top]: Point): Finger {
  endKeys();
  const { x, y } = rectOf(view);
  const identifier = [0, 1, 2].find((free) => fingers.every((other) => other.identifier !== free)) ?? 3;
  const finger = { identifier, x: x + left, y: y + top };
  if (fingers.length === 0) {
    target = takerOf(view);
    began = finger.y;
    follower = undefined;
  }
  fingers = [...fingers, finger];
  tell('topTouchStart', [finger]);
  return finger;
}

export function move(finger: Finger, [right, down]: Point): void {
  finger.x += right;
  finger.y += down;
  if (!follower && Math.abs(finger.y - began) > SLOP) {
    follower = scrollerAround(target);
    if (follower) {
      tell('topTouchCancel', fingers, []);
      tellScroll(follower, 'topScrollBeginDrag');
    }
  }
  if (follower) scrollBy(follower, -down);
  else tell('topTouchMove', fingers);
}

/** A finger that has left its field was no tap: `pointInView` in Android's own View. */
function hasSlipped(finger: Finger): boolean {
  const { x, y, width, height } = rectOf(target);
  const [right, down] = [finger.x - x, finger.y - y];
  return Math.min(right, down) < -SLOP || right > width + SLOP || down > height + SLOP;
}

export function lift(finger: Finger): void {
  fingers = fingers.filter((other) => other !== finger);
  lifted = { x: finger.x, y: finger.y, at: nativeNow() };
  if (follower) {
    if (fingers.length === 0) endDrag(follower);
    return;
  }
  tell('topTouchEnd', [finger]);
  // Android gives a field the focus by itself, however busy the app is.
  if (fingers.length > 0 || !isInput(target) || target.props.editable === false) return;
  if (hasSlipped(finger)) return;
  select(fieldOf(target), fieldOf(target).text.length);
  focusOn(target);
}

function endDrag(list: View): void {
  tellScroll(list, 'topScrollEndDrag');
  if (!list.props.sendMomentumEvents) return;
  tellScroll(list, 'topMomentumScrollBegin');
  later(() => tellScroll(list, 'topMomentumScrollEnd'), FLING_MS);
}

/** TouchesHelper.kt: one event for each finger that has changed. */
function tell(event: string, changed: readonly Finger[], down: readonly Finger[] = fingers): void {
  const { x: left, y: top } = rectOf(target);
  const timestamp = nativeNow();
  const touchOf = ({ identifier, x, y }: Finger) => ({
    identifier,
    pageX: x,
    pageY: y,
    locationX: x - left,
    locationY: y - top,
    timestamp,
    target: target.family.tag,
  });
  const touches = { changedTouches: changed.map(touchOf), touches: down.map(touchOf) };
  for (const finger of changed) send(target, event, { ...touchOf(finger), ...touches });
}

/** Whether a touch there can lead to anything. */
export function isTouchable(view: View): boolean {
  const taker = takerOf(view);
  if (taker === view) return true;
  for (let at: View | undefined = taker; at; at = at.family.parent) if (at.props.focusable) return true;
  return false;
}

/** Some views leave their touches to those around them. */
function takerOf(view: View): View {
  let taker = view;
  for (let at: View | undefined = view; at; at = at.family.parent) {
    if (at.props.pointerEvents === 'none') taker = at.family.parent ?? at;
    if (at.props.pointerEvents === 'box-only') taker = at;
  }
  return taker;
}
