import { isObject, type JsonObject } from '@/rules/jsonObject';

/** How much text is examined at a time. Engines store long texts separately, which costs more than reading them. */
const PIECE = 50_000;

/** The characters that matter for finding the end of a value, outside of texts and within them. */
const OUTSIDE = /["{}[\]]/g;
const OUTSIDE_OR_COMMA = /["{}[\],]/g;
const INSIDE = /"|\\[^]/g;
const PLAIN = /(?:true|false|null|[-+.\deE]+)(?=[\s,}\]])/y;
/** Longer than any number. */
const LONGEST_PLAIN = 1000;
/** How often a block of rows is cut at a guessed place before all of it is searched. */
const CUTS = 20;

/** Reads a JSON text that is too long for the memory. Throws a SyntaxError if it isn't valid. */
export class JsonPieces {
  readonly #pieces: AsyncIterator<string>;
  #text = '';
  #at = 0;
  #hasEnded = false;

  constructor(pieces: AsyncIterable<string>) {
    this.#pieces = pieces[Symbol.asyncIterator]();
  }

  /** The next character that isn't blank, or an empty text at the end. */
  async peek(): Promise<string> {
    while (true) {
      while (/\s/.test(this.#text.charAt(this.#at))) this.#at += 1;
      const sign = this.#text.charAt(this.#at);
      if (sign !== '' || !(await this.#readOn())) return sign;
    }
  }

  async take(sign: string): Promise<void> {
    if ((await this.peek()) !== sign) throw new SyntaxError(`There is no ${sign} where one belongs.`);
    this.#at += 1;
  }

  /** Whether this is the next character. If so, it is consumed. */
  async skip(sign: string): Promise<boolean> {
    const isNext = (await this.peek()) === sign;
    if (isNext) this.#at += 1;
    return isNext;
  }

  /** A value that fits into the memory. */
  async value(): Promise<unknown> {
    await this.peek();
    const end = await this.#findEnd();
    const value: unknown = JSON.parse(this.#text.slice(this.#at, end));
    this.#at = end;
    return value;
  }

  /** Skips a value, however long it is. */
  async pass(): Promise<void> {
    await this.peek();
    this.#at = await this.#findEnd(false);
  }

  /** The objects of a list, many at a time. Anything else in the list is skipped. */
  async *rows(): AsyncGenerator<JsonObject[]> {
    await this.take('[');
    if (await this.skip(']')) return;
    while (true) {
      while (this.#text.length - this.#at < PIECE && (await this.#readOn()));
      const rows = this.#takeRows() ?? this.#takeWholeRows() ?? [await this.value()];
      yield rows.filter(isObject);
      if (await this.skip(']')) return;
      await this.take(',');
    }
  }

  /**
   * Cuts flat rows without blanks, as in a backup, after what seems to be the last complete one. If the list has
   * already ended, or a text contains something like the end of a row, the part before the cut isn't valid JSON.
   * Returns null if no cut is found soon: a file could consist of such texts.
   */
  #takeRows(): unknown[] | null {
    const text = this.#text;
    const cuts = function* (this: JsonPieces) {
      let cut = text.lastIndexOf('},{"');
      yield cut;
      for (let end = text.indexOf('}]', this.#at); end >= 0; end = text.indexOf('}]', end + 1)) {
        if (text.startsWith(',"', end + 2) || text.charAt(end + 2) === '}') yield end;
      }
      while (cut > this.#at) {
        cut = text.lastIndexOf('},{"', cut - 1);
        yield cut;
      }
    };
    let tries = 0;
    for (const cut of cuts.call(this)) {
      const rows = cut > this.#at ? this.#parseRows(cut + 1) : null;
      if (rows) return rows;
      tries += 1;
      if (tries === CUTS) return null;
    }
    return null;
  }

  /**
   * Goes through the buffered text once, up to the end of its last complete row. What comes before is a list, or the
   * file isn't valid JSON. Returns null if there is no complete row.
   */
  #takeWholeRows(): unknown[] | null {
    const text = this.#text;
    let at = this.#at;
    let end = at;
    let depth = 0;
    let isText = false;
    while (depth >= 0) {
      const marks = isText ? INSIDE : OUTSIDE_OR_COMMA;
      marks.lastIndex = at;
      const mark = marks.exec(text)?.[0];
      if (mark === undefined) break;
      at = marks.lastIndex;
      if (mark === '"') isText = !isText;
      else if (!isText && mark !== ',') depth += mark === '{' || mark === '[' ? 1 : -1;
      if (depth < 0 || (depth === 0 && mark === ',')) end = at - 1;
    }
    const list = text.slice(this.#at, end);
    if (list.trim() === '') return null;
    const rows: unknown[] = JSON.parse(`[${list}]`);
    this.#at = end;
    return rows;
  }

  #parseRows(end: number): unknown[] | null {
    try {
      const rows: unknown[] = JSON.parse(`[${this.#text.slice(this.#at, end)}]`);
      this.#at = end;
      return rows;
    } catch {
      return null;
    }
  }

  /** Goes through the value that starts here once. Anything that isn't kept is gone afterwards. */
  async #findEnd(isKept = true): Promise<number> {
    if (!/["{[]/.test(this.#text.charAt(this.#at))) return this.#findEndOfPlain();
    let depth = 0;
    let isText = false;
    let length = 0;
    while (true) {
      const marks = isText ? INSIDE : OUTSIDE;
      marks.lastIndex = this.#at + length;
      const mark = marks.exec(this.#text)?.[0];
      if (mark === undefined) {
        // The last character may change the meaning of the next one.
        length = Math.max(length, this.#text.length - this.#at - 1);
        if (!isKept) {
          this.#at += length;
          length = 0;
        }
        if (!(await this.#readOn())) throw new SyntaxError('The text ends too early.');
        continue;
      }
      length = marks.lastIndex - this.#at;
      if (mark === '"') isText = !isText;
      else if (!isText) depth += mark === '{' || mark === '[' ? 1 : -1;
      if (depth === 0 && !isText) return this.#at + length;
    }
  }

  async #findEndOfPlain(): Promise<number> {
    do {
      PLAIN.lastIndex = this.#at;
      if (PLAIN.test(this.#text)) return PLAIN.lastIndex;
    } while (this.#text.length - this.#at < LONGEST_PLAIN && (await this.#readOn()));
    throw new SyntaxError('This is no value.');
  }

  async #readOn(): Promise<boolean> {
    if (this.#hasEnded) return false;
    const { done, value } = await this.#pieces.next();
    if (done) {
      this.#hasEnded = true;
      return false;
    }
    this.#text = this.#text.slice(this.#at) + value;
    this.#at = 0;
    return true;
  }
}
