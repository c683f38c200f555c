import type { View } from './views';

/** What a text field holds, however much of it the app has heard: ReactEditText.kt and ReactTextInputManager.kt. */
export interface Field {
  text: string;
  /** The selected part. Without one, both stand where the caret is. */
  from: number;
  to: number;
  /** Counts what somebody has changed. An answer to an older text is dropped. */
  changes: number;
  /** What React has drawn last. */
  drawn: string;
  /** The property `selectTextOnFocus`. */
  selects: boolean;
  /** It also selects all at the first layout while the field has the focus. */
  selectsAtLayout: boolean;
}

export function fieldOf({ family }: View): Field {
  family.field ??= { text: '', from: 0, to: 0, changes: 0, drawn: '', selects: false, selectsAtLayout: false };
  return family.field;
}

export function select(field: Field, from: number, to = from): void {
  field.from = Math.min(from, field.text.length);
  field.to = Math.min(to, field.text.length);
}

/** React has drawn the field. Its text counts unless somebody has typed since. */
export function drawField(view: View): void {
  const field = fieldOf(view);
  const selects = view.props.selectTextOnFocus === true;
  if (selects !== field.selects) field.selects = field.selectsAtLayout = selects;
  const { text = '', mostRecentEventCount = 0 } = view.props as { text?: string; mostRecentEventCount?: number };
  if (text === field.drawn || mostRecentEventCount < field.changes) return;
  field.drawn = text;
  const behind = field.text.length - field.from;
  const hasCaret = field.from === field.to;
  replaceAll(field, text);
  if (hasCaret) select(field, Math.max(0, text.length - behind));
}

/** The command `setTextAndSelection`. */
export function setField(view: View, given: unknown[]): void {
  const field = fieldOf(view);
  const [count, text, from, to] = given as [number, string | null, number, number];
  if (count < field.changes) return;
  if (text !== null) replaceAll(field, text);
  if (from >= 0) select(field, from, to < 0 ? from : to);
}

/** Android moves a caret within the old text in proportion to the new one. */
function replaceAll(field: Field, text: string): void {
  const { length } = field.text;
  const moved = (at: number) => (at === length ? text.length : Math.floor((at * text.length) / length));
  const [from, to] = [moved(field.from), moved(field.to)];
  field.text = text;
  select(field, from, to);
}

/** Replaces the selection, or goes in where the caret is. The app isn't told if that leaves the same text. */
export function insert(view: View, typed: string): boolean {
  const field = fieldOf(view);
  const { text, from, to } = field;
  const room = Number(view.props.maxLength ?? Infinity) - (text.length - (to - from));
  const added = typed.slice(0, Math.max(0, room));
  field.text = text.slice(0, from) + added + text.slice(to);
  select(field, from + added.length);
  if (field.text === text) return false;
  // The field's state counts it, too.
  field.changes += 2;
  return true;
}
