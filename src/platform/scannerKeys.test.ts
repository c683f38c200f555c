import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { dice } from '@/testing/dice';

import { isBarcode } from './barcode';
import {
  noteChange,
  noteEnter,
  noteFocus,
  noteSelected,
  noteStrayEnter,
  noteTapped,
  scanInNumber,
} from './scannerKeys';
import { endNumber, hearScans, noteScreenKey, passScan, type Scan } from './scans';

const FRAME_MS = 16;

/** Happens on the phone at its time, also while the script is busy. */
let after: (ms: number, act: () => void) => void;
/** What the script hears of once it has time, in order and together with the timers that are due. */
let waiting: (() => void)[] | null = null;
let heard: string[];
let stopHearing: () => void;

function inScript(act: () => void): void {
  if (waiting) waiting.push(act);
  else act();
}

function beBusy(ms: number): void {
  if (waiting) return;
  const all: (() => void)[] = [];
  waiting = all;
  after(ms, () => {
    waiting = null;
    for (const act of all) act();
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  const { setTimeout: start } = globalThis;
  after = (ms, act) => void start(act, ms);
  const due = new Set<() => void>();
  vi.stubGlobal('setTimeout', (act: () => void, ms?: number) => {
    const timer = () => inScript(() => due.delete(timer) && act());
    due.add(timer);
    start(timer, ms);
    return timer;
  });
  vi.stubGlobal('clearTimeout', (timer: () => void) => due.delete(timer));
  heard = [];
  stopHearing = hearScans((code) => heard.push(code));
});
afterEach(() => {
  stopHearing();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

interface Answers {
  shown: string;
  change: (text: string, caret: number) => void;
  /** True if all of the text is selected afterwards. */
  enter: (text: string) => boolean;
}

/** A text field of Android: it ignores a text or selection from the app if more was typed meanwhile. */
function createField(app: Answers) {
  let text = app.shown;
  /** The selected part, or where the caret is. */
  let [from, to] = [0, 0];
  let typings = 0;
  /** How much of it the app has heard. */
  let known = 0;
  const answer = (selects: boolean) => {
    const count = known;
    after(FRAME_MS, () => {
      if (count !== typings) return;
      if (text !== app.shown) {
        text = app.shown;
        from = to = text.length;
      }
      if (selects) [from, to] = [0, text.length];
    });
  };
  return {
    focus: () => {
      [from, to] = [0, text.length];
      inScript(() => noteFocus(app));
    },
    /** While it has the focus. */
    tapAgain: (caret: number) => {
      from = to = Math.min(caret, text.length);
      inScript(() => {
        noteSelected();
        noteTapped([app.shown], app);
        answer(true);
      });
    },
    press: (key: string) => {
      const before = text;
      if (key === '\n') {
        inScript(() => answer(app.enter(before)));
        return;
      }
      // "<" deletes the selection, or what stands before the caret.
      const [start, typed] = key === '<' ? [from === to ? Math.max(0, from - 1) : from, ''] : [from, key];
      const caret = start + typed.length;
      const now = text.slice(0, start) + typed + text.slice(to);
      text = now;
      from = to = caret;
      // A key that changes nothing isn't told.
      if (now === before) return;
      typings += 1;
      const count = typings;
      inScript(() => {
        known = count;
        app.change(now, caret);
        answer(false);
      });
    },
  };
}

/** What `useMisplacedScans` does. */
function quantityApp(): Answers & { value: string } {
  let misplaced: Scan | null = null;
  const app = {
    value: '1',
    shown: '1',
    change: (text: string, caret: number) => {
      app.shown = noteChange(app.shown, text, true, caret);
      misplaced = scanInNumber(app.value, app.shown, /^\d{12}/.test(app.shown));
      app.value = misplaced?.before ?? app.shown;
    },
    enter: (text: string) => {
      const typed = noteEnter(app.shown, text);
      const scan = misplaced ?? typed?.scan;
      if (!scan) return false;
      misplaced = null;
      app.value = scan.before ?? app.value;
      app.shown = app.value;
      noteSelected();
      return passScan(scan.code);
    },
  };
  return app;
}

function unseenApp(): Answers {
  const app = {
    shown: '',
    change: (text: string) => {
      app.shown = noteChange(app.shown, text, false);
    },
    enter: (text: string) => {
      const scan = noteStrayEnter(app.shown, text);
      app.shown = '';
      if (scan) passScan(scan.code);
      return false;
    },
  };
  return app;
}

test('a thousand series of scans and typed quantities arrive as they were sent, however busy the phone is', () => {
  const roll = dice(83);
  const barcode = () => {
    const start = `480${String(roll(1_000_000_000)).padStart(9, '0')}`;
    return Array.from({ length: 10 }, (_, last) => `${start}${last}`).find(isBarcode) ?? '';
  };
  for (let series = 0; series < 1000; series += 1) {
    const app = quantityApp();
    const quantity = createField(app);
    const unseen = createField(unseenApp());
    const story: string[] = [];
    const sent: string[] = [];
    let typed = app.value;
    let field = unseen;
    heard = [];
    const press = (keys: string, pace: () => number) => {
      for (const key of keys) {
        field.press(key);
        vi.advanceTimersByTime(pace());
      }
    };
    for (let step = 0; step < 5; step += 1) {
      if (roll(2) === 0) after(roll(1500), () => beBusy(300 + roll(1700)));
      if (roll(3) === 0) {
        if (field === quantity) field.tapAgain(roll(5));
        else quantity.focus();
        field = quantity;
        vi.advanceTimersByTime(300);
        typed = String(1 + roll(roll(2) === 0 ? 9 : 2000));
        story.push(`types ${typed}`);
        press(roll(3) === 0 ? typed.replace(/.$/, '7<$&') : typed, () => 120 + roll(180));
      } else {
        const code = barcode();
        story.push(`scans ${code}`);
        sent.push(code);
        const pace = 2 + roll(60);
        press(roll(2) === 0 ? `${code}\n` : `${code}\n\n`, () => pace);
      }
      vi.advanceTimersByTime(600 + roll(1500));
    }
    vi.advanceTimersByTime(5000);
    expect({ story, heard, quantity: app.value }).toEqual({ story, heard: sent, quantity: typed });
  }
});

test.each([
  ['a barcode', '4800000000125', true],
  ['a PIN', '204816', false],
  ['a phone number', '09171234567', false],
  ['a name', 'Paracetamol', false],
])('of what comes at once, only a barcode was scanned: %s', (_what, text, isScan) => {
  for (let end = 1; end <= text.length; end += 1) noteChange(text.slice(0, end - 1), text.slice(0, end));
  expect(noteEnter(text, text)?.scan).toEqual(isScan ? { code: text, before: '' } : null);
  vi.advanceTimersByTime(1000);
});

test('a barcode is known even if the phone needs longer for each key than a person', () => {
  const code = '4800000000125';
  for (let end = 1; end <= code.length; end += 1) {
    noteChange(code.slice(0, end - 1), code.slice(0, end));
    beBusy(150);
    vi.advanceTimersByTime(156);
  }
  expect(noteEnter(code, code)?.scan?.code).toBe(code);
  vi.advanceTimersByTime(1000);
});

test('the number of a payment may be one of a barcode, also if the phone was busy while it was typed', () => {
  const number = '4800000000125';
  const app = {
    shown: '',
    change: (text: string) => void (app.shown = noteChange(app.shown, text)),
    enter: () => false,
  };
  const field = createField(app);
  after(700, () => beBusy(600));
  for (const digit of number) {
    field.press(digit);
    vi.advanceTimersByTime(180);
  }
  expect(noteEnter(number, number)?.scan).toBeNull();
  vi.advanceTimersByTime(1000);
});

test.each([
  ['a barcode stands alone', 'sug4800000000125', { code: '4800000000125', before: 'sug' }],
  ['the code of a box stays whole', 'BOX4800000000125', { code: 'BOX4800000000125', before: '' }],
  ['a long number stays whole', '1234567890123456', { code: '1234567890123456', before: '' }],
])('%s, even if a busy phone has heard only now of what was typed first', (_what, text, scan) => {
  for (let end = 1; end <= text.length; end += 1) {
    noteChange(text.slice(0, end - 1), text.slice(0, end));
    if (end >= 3) vi.advanceTimersByTime(6);
  }
  expect(noteEnter(text, text)?.scan).toEqual(scan);
  vi.advanceTimersByTime(1000);
});

test('a quantity that was deleted before a scan stays deleted, even if a busy phone hears of both at once', () => {
  const code = '4800000000125';
  let shown = '12';
  for (const text of ['1', '', ...Array.from(code, (_, last) => code.slice(0, last + 1))]) {
    shown = noteChange(shown, text);
  }
  expect(scanInNumber('', shown, true)).toEqual({ code, before: '' });
  vi.advanceTimersByTime(1000);
});

test.each([
  ['9', '10', '10'],
  ['7', '150', '150'],
  ['3', '4', '3'],
])('a code behind a %s is found, though a button has made it %s', (old, value, before) => {
  const code = '4800000000125';
  let shown = value;
  for (let end = 1; end <= code.length; end += 1) shown = noteChange(shown, `${old}${code.slice(0, end)}`);
  expect(scanInNumber(value, shown, true)).toEqual({ code, before });
  vi.advanceTimersByTime(1000);
});

test('a digit that replaces another one within a number is no part of the short code right behind', () => {
  const code = '12345670';
  let shown = noteChange('229', '249', true, 2);
  vi.advanceTimersByTime(200);
  for (let end = 1; end <= code.length; end += 1) {
    shown = noteChange(shown, `249${code.slice(0, end)}`);
    vi.advanceTimersByTime(6);
  }
  expect(scanInNumber('249', shown, false)).toEqual({ code, before: '249' });
  vi.advanceTimersByTime(1000);
});

test.each([
  ['while a scanner types', '4800000', false, '000125', '5'],
  ['between a typed number and a code', '0', true, '4800000000125', '50'],
])(
  'a button that is pressed %s leaves the code whole, however busy the phone is',
  (_when, first, byHand, rest, before) => {
    let shown = '5';
    const type = (keys: string) => {
      for (const key of keys) shown = noteChange(shown, shown + key);
    };
    if (byHand) noteScreenKey(first);
    type(first);
    endNumber();
    type(rest);
    expect(scanInNumber('', shown, true)).toEqual({ code: '4800000000125', before });
    vi.advanceTimersByTime(1000);
  },
);

test('an amount that was mistyped, deleted and typed again is no scan, though it took as many digits', () => {
  let shown = '';
  for (const text of ['1', '12', '125', '1250', '125', '12', '1', '', '1', '15', '152', '1520']) {
    shown = noteChange(shown, text);
    expect(scanInNumber('', shown, false)).toBeNull();
  }
  vi.advanceTimersByTime(1000);
});

test('an Enter counts again after a pause, or in the next field', () => {
  expect(noteEnter('', '')).not.toBeNull();
  expect(noteEnter('', '')).toBeNull();
  noteFocus('next');
  expect(noteEnter('', '')).not.toBeNull();
  expect(noteEnter('', '')).toBeNull();
  vi.advanceTimersByTime(500);
  expect(noteEnter('', '')).not.toBeNull();
});
