import { isObject, type JsonObject } from '@/rules/jsonObject';

/** How much text is looked at together. Engines keep long texts apart, which costs more than reading them. */
const PIECE = 50_000;

/** Strings and brackets: what it takes to find the end of a list or an object. */
const TOKENS = /"[^"\\]*(?:\\[^][^"\\]*)*"|[{}[\]]/g;
const STRING = /"[^"\\]*(?:\\[^][^"\\]*)*"/y;
const PLAIN = /(?:true|false|null|[-+.\deE]+)(?=[\s,}\]])/y;
/** Longer than any number. */
const LONGEST_PLAIN = 1000;

/** Reads a JSON text that is too long for the memory. Throws a SyntaxError where it is none. */
export class JsonPieces {
  readonly #pieces: AsyncIterator<string>;
  #text = '';
  #at = 0;
  #hasEnded = false;

  constructor(pieces: AsyncIterable<string>) {
    this.#pieces = pieces[Symbol.asyncIterator]();
  }

  /** The next sign that is no blank, or nothing at the end. */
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

  /** Whether the next sign is this one, which is then taken. */
  async skip(sign: string): Promise<boolean> {
    const isNext = (await this.peek()) === sign;
    if (isNext) this.#at += 1;
    return isNext;
  }

  /** A value that fits into the memory. */
  async value(): Promise<unknown> {
    await this.peek();
    let end = this.#endOfValue();
    while (end === null && (await this.#readOn())) end = this.#endOfValue();
    if (end === null) throw new SyntaxError('The text ends too early.');
    const value: unknown = JSON.parse(this.#text.slice(this.#at, end));
    this.#at = end;
    return value;
  }

  /** The objects of a list, many at a time. Anything else in it is left out. */
  async *rows(): AsyncGenerator<JsonObject[]> {
    await this.take('[');
    if (await this.skip(']')) return;
    while (true) {
      while (this.#text.length - this.#at < PIECE && (await this.#readOn()));
      const rows = this.#takeRows() ?? [await this.value()];
      yield rows.filter(isObject);
      if (await this.skip(']')) return;
      await this.take(',');
    }
  }

  /**
   * Flat rows without blanks, as a backup has them, are cut where the last one seems to end. If the list has ended
   * before, or a text holds what looks like the end of a row, what stands before the cut is no JSON. Null when no cut is
   * found.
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
    for (const cut of cuts.call(this)) {
      const rows = cut > this.#at ? this.#parseRows(cut + 1) : null;
      if (rows) return rows;
    }
    return null;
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

  #endOfValue(): number | null {
    const text = this.#text;
    const first = text.charAt(this.#at);
    if (first !== '{' && first !== '[') {
      const pattern = first === '"' ? STRING : PLAIN;
      pattern.lastIndex = this.#at;
      if (pattern.test(text)) return pattern.lastIndex;
      if (first !== '"' && text.length - this.#at > LONGEST_PLAIN) throw new SyntaxError('This is no value.');
      return null;
    }
    let depth = 0;
    TOKENS.lastIndex = this.#at;
    for (let token = TOKENS.exec(text); token; token = TOKENS.exec(text)) {
      if (token[0] === '{' || token[0] === '[') depth += 1;
      if (token[0] === '}' || token[0] === ']') depth -= 1;
      if (depth === 0) return TOKENS.lastIndex;
    }
    return null;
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
