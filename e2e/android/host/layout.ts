import { later, setup } from './engine';
import { tellFault } from './faults';
import { isInput, isText, PRESSED, send, textOf, type Fiber, type View } from './views';

const LINE = 20;
export const insets = { top: 24, right: 0, bottom: 24, left: 0 };
export const frame = { x: 0, y: 0, ...setup.size };

/**
 * A rough layout: rows share the width evenly, and every text has one line. `room` is the height that the parent
 * allows, if it does. Returns the width and the height.
 */
export function place(view: View, x: number, y: number, width: number, room?: number): [number, number] {
  const { family, props, children } = view;
  tellWhatAndroidRefuses(view);
  const padding = (side: string, both: string) =>
    lengthOf(props[`padding${side}`] ?? props[`padding${both}`] ?? props.padding, width) ?? 0;
  const [top, bottom] = [padding('Top', 'Vertical'), padding('Bottom', 'Vertical')];
  const [left, right] = [padding('Left', 'Horizontal'), padding('Right', 'Horizontal')];
  const ownWidth = lengthOf(props.width, width) ?? width;
  const given = lengthOf(props.height, room) ?? (isText(view) ? LINE : fills(view) ? room : undefined);
  const inside = given === undefined || family.view === 'RCTScrollView' ? undefined : given - top - bottom;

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
    );
    along += row ? childWidth : childHeight;
    highest = row ? Math.max(highest, childHeight) : along;
  }
  const height = given ?? Math.max(highest + top + bottom, lengthOf(props.minHeight) ?? 0);
  for (const child of drawn.filter(floats)) {
    const toSide = lengthOf(child.props.left, ownWidth) ?? 0;
    place(child, x + toSide, y + (lengthOf(child.props.top, height) ?? 0), ownWidth, height);
  }

  const last = family.rect;
  family.rect = { x, y, width: ownWidth, height };
  if (props.onLayout && (last?.width !== ownWidth || last.height !== height)) {
    later(() => send(view, 'topLayout', { layout: { x: 0, y: 0, width: ownWidth, height } }));
  }
  if (!last) later(() => tellAppearance(view));
  return [ownWidth, height];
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
  if (isInput(view) && view.props.autoFocus) send(view, 'topFocus', {}, PRESSED);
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
