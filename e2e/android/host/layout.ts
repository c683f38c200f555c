import { later, setup } from './engine';
import { tellFault } from './faults';
import { isText, rectOf, send, textOf, type Fiber, type Rect, type View } from './views';

type Size = [width: number, height: number];

const LINE = 20;
export const insets = { top: 24, right: 0, bottom: 24, left: 0 };
export const frame = { x: 0, y: 0, ...setup.size };

export function placeAll(views: View[]): void {
  for (const view of views) {
    place(view, 0, 0, frame.width, frame.height);
    tellLayout(view);
  }
}

/**
 * A rough layout: rows share the width evenly, and every text has one line. `room` is the height that the parent
 * gives, if it does, and `most` what a list may take. Returns the width and the height.
 */
function place(view: View, x: number, y: number, width: number, room?: number, most = room ?? Infinity): Size {
  const { family, props, children } = view;
  tellWhatAndroidRefuses(view);
  const padding = (side: string, both: string) =>
    lengthOf(props[`padding${side}`] ?? props[`padding${both}`] ?? props.padding, width) ?? 0;
  const [top, bottom] = [padding('Top', 'Vertical'), padding('Bottom', 'Vertical')];
  const [left, right] = [padding('Left', 'Horizontal'), padding('Right', 'Horizontal')];
  const ownWidth = lengthOf(props.width, width) ?? width;
  const given = lengthOf(props.height, room) ?? (isText(view) ? LINE : fills(view) ? room : undefined);
  const scrolls = family.view === 'RCTScrollView';
  const inside = given === undefined || scrolls ? undefined : given - top - bottom;
  const limit = given ?? Math.min(most, lengthOf(props.maxHeight, most) ?? Infinity);

  const drawn = children.filter((child) => child.props.display !== 'none');
  const flow = drawn.filter((child) => !floats(child));
  const row = props.flexDirection === 'row';
  const share = (ownWidth - left - right) / (row ? flow.length : 1);
  let along = 0;
  let highest = 0;
  for (const child of flow) {
    const [childWidth, childHeight] = place(
      child,
      x + left + (row ? along : 0),
      y + top + (row ? 0 : along),
      share,
      inside,
      scrolls ? Infinity : limit - top - bottom - (row ? 0 : along),
    );
    along += row ? childWidth : childHeight;
    highest = row ? Math.max(highest, childHeight) : along;
  }
  const full = Math.max(highest + top + bottom, lengthOf(props.minHeight) ?? 0);
  const height = given ?? (scrolls ? Math.min(full, limit) : full);
  for (const child of drawn.filter(floats)) {
    const toSide = lengthOf(child.props.left, ownWidth) ?? 0;
    place(child, x + toSide, y + (lengthOf(child.props.top, height) ?? 0), ownWidth, height);
  }

  if (!family.rect) later(() => tellAppearance(view));
  family.rect = { x, y, width: ownWidth, height };
  for (const child of drawn) {
    child.family.parent = view;
    tellLayout(child);
  }
  return [ownWidth, height];
}

/** The place of a view in its parent. */
export function layoutOf(view: View): Rect {
  const { x, y } = rectOf(view.family.parent);
  const rect = rectOf(view);
  return { ...rect, x: rect.x - x, y: rect.y - y };
}

export function isSame(one: Rect, other: Rect | undefined): boolean {
  return one.x === other?.x && one.y === other.y && one.width === other.width && one.height === other.height;
}

function tellLayout(view: View): void {
  const layout = layoutOf(view);
  if (view.props.onLayout && !isSame(layout, view.family.told)) later(() => send(view, 'topLayout', { layout }));
  view.family.told = layout;
}

function floats({ props }: View): boolean {
  return props.position === 'absolute';
}

function fills(view: View): boolean {
  const { inset, top, bottom, flex, flexGrow } = view.props;
  if (floats(view)) return inset !== undefined || (top !== undefined && bottom !== undefined);
  return Number(flex ?? 0) > 0 || Number(flexGrow ?? 0) > 0;
}

function lengthOf(value: unknown, whole = 0): number | undefined {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && value.endsWith('%') ? (Number.parseFloat(value) * whole) / 100 : undefined;
}

function tellAppearance(view: View): void {
  const { view: kind } = view.family;
  if (kind === 'RNCSafeAreaProvider') send(view, 'topInsetsChange', { insets, frame });
  if (kind === 'RNSScreen') {
    send(view, 'topWillAppear');
    send(view, 'topAppear');
  }
  if (kind === 'RCTModalHostView') send(view, 'topShow');
}

/** Things that a browser forgives, but that crash or look wrong on a phone. */
function tellWhatAndroidRefuses(view: View): void {
  const { family, props, children } = view;
  const tell = (kind: string, text: string) => tellFault(kind, `${JSON.stringify(text)} in ${makersOf(view)}`);
  for (const [name, value] of Object.entries(props)) {
    const isNone = /^(NaN|-?Infinity)$/.test(String(value));
    const drawsNone = name === 'd' && /NaN|Infinity|undefined/.test(String(value));
    if (isNone || drawsNone) tell('no number', `${name} of ${family.view}`);
  }
  if (isText(view) && Number(props.fontSize) <= 0) tell('letters without a size', textOf(view));
  for (const child of children) {
    if (!isText(view)) {
      if (child.family.view === 'RCTRawText') tell('text outside of a Text', textOf(child));
      continue;
    }
    const { fontFamily, fontWeight = 'normal' } = { ...props, ...child.props };
    const hasWeight = !['normal', '400'].includes(String(fontWeight));
    if (String(fontFamily).includes('_') && hasWeight) tell('a weight for a loaded typeface', textOf(child));
  }
}

/** The components around a view, the nearest first. */
function makersOf({ family }: View): string {
  const names: string[] = [];
  for (let at: Fiber | null = family.handle; at && names.length < 4; at = at.return) {
    const name = typeof at.type === 'function' ? at.type.name : '';
    if (!['', 'View', names.at(-1)].includes(name)) names.push(name);
  }
  return names.join(' < ');
}
