/** The bytes before the first page of the log, those before each page, and with them the page. */
const LOG_HEAD = 32;
const PAGE_HEAD = 24;
const FRAME = PAGE_HEAD + 4096;
const MAGIC = 0x377f0682;
const VERSION = 3_007_000;
/** No shop's database has more: some 16 GB. */
const MOST_PAGES = 2 ** 22;

/** A running checksum: each page's goes on from the one before. */
type Sums = readonly [number, number];
type Head = readonly [number: number, size: number];

/** Whether there may be more in a log than the pages that SQLite has read. It costs a look at a few bytes. */
export function mayBeCut(size: number, pages: number, read: (from: number, length: number) => Uint8Array): boolean {
  const next = LOG_HEAD + pages * FRAME;
  if (pages < 0 || size < next + 2 * FRAME) return false;
  // Nothing of it was read.
  if (pages === 0) return true;
  const salts = String(read(16, 8));
  // What was left from before has others.
  return [next, next + FRAME].some((start) => String(read(start + 8, 8)) === salts);
}

/**
 * SQLite reads its log up to the first damaged byte and forgets what was written after it. Where whole transactions
 * follow, this makes the checksums fit again. Of the damaged page alone nothing is known then: SQLite refuses to read
 * it, unless a later one has taken its place. What a power cut tore at the end stays out. Tells whether it changed the
 * log.
 */
export function mendLog(log: Uint8Array<ArrayBuffer>): boolean {
  const bytes = new DataView(log.buffer, log.byteOffset, log.length);
  const count = Math.floor((log.length - LOG_HEAD) / FRAME);
  if (count < 2) return false;

  const startOf = (page: number) => LOG_HEAD + page * FRAME;
  const storedAt = (at: number): Sums => [bytes.getInt32(at), bytes.getInt32(at + 4)];
  const sumsOf = (page: number) => storedAt(startOf(page) + 16);
  const storeAt = (at: number, [a, b]: Sums) => {
    bytes.setInt32(at, a);
    bytes.setInt32(at + 4, b);
  };
  const after = (before: Sums, page: number) => {
    const start = startOf(page);
    return sum(log, start + PAGE_HEAD, start + FRAME, sum(log, start, start + 8, before));
  };
  /** What the sums were before a page, told by the page itself. */
  const beforeOf = (page: number) => {
    const start = startOf(page);
    return unsum(log, start, start + 8, unsum(log, start + PAGE_HEAD, start + FRAME, sumsOf(page)));
  };

  const sizeAt = (page: number) => bytes.getUint32(startOf(page) + 4);
  /** Which page it is, and the database's size after a commit, as the sums around them tell it. */
  const toldHead = (page: number, [a, b]: Sums, next = sumsOf(page)): Head => {
    const start = startOf(page);
    const [nextA, nextB] = unsum(log, start + PAGE_HEAD, start + FRAME, next);
    const words = new DataView(new Int32Array([nextA - a - b, nextB - b - nextA]).buffer);
    return [words.getUint32(0), words.getUint32(4)];
  };
  /** A database only grows. */
  const isLikely = (page: number, [number, size]: Head) => {
    let [before, later] = [page - 1, page + 1];
    while (before >= 0 && sizeAt(before) === 0) before -= 1;
    while (isCurrent(later) && (sizeAt(later) === 0 || sizeAt(later) > MOST_PAGES)) later += 1;
    const most = isCurrent(later) ? sizeAt(later) : MOST_PAGES;
    return number > 0 && number <= most && (size === 0 || (size <= most && (before < 0 || size >= sizeAt(before))));
  };
  /**
   * Either the head is damaged or the content. With both gone, or no telling which, any page may be out of date: the first
   * one, without which nothing can be read, stands for it.
   */
  const headOf = (page: number, old: Sums, next: Sums): Head => {
    const heads: Head[] = [[bytes.getUint32(startOf(page)), sizeAt(page)], toldHead(page, old, next)];
    const [head, other = head] = heads.filter((one) => isLikely(page, one));
    return head && other && isSame(head, other) ? head : [1, 0];
  };

  const headSums = sum(log, 0, 24, [0, 0]);
  const isHeadWhole = bytes.getUint32(0) === MAGIC && isSame(headSums, storedAt(24));
  /** The first page goes on from the head's sums, which are either stored or told by the rest of the head. */
  const isFirstWhole = [storedAt(24), headSums].some((sums) => isSame(sums, beforeOf(0)));
  const salts = storedAt(isHeadWhole ? 16 : startOf(isFirstWhole ? 0 : 1) + 8);
  const isCurrent = (page: number) => page < count && isSame(storedAt(startOf(page) + 8), salts);
  const followsOn = (page: number) => isCurrent(page) && isSame(after(sumsOf(page - 1), page), sumsOf(page));
  /** A transaction had reached the disk when the next one began. */
  const isConfirmed = (from: number) => {
    for (let page = from; followsOn(page); page += 1) if (page > from && sizeAt(page - 1) > 0) return true;
    return false;
  };

  /** As they were written, and as they will be. */
  let [old, mended] = [headSums, headSums];
  let isChanged = false;
  if (!isHeadWhole) {
    if (!isFirstWhole && ![1, 2].some(isConfirmed)) return false;
    old = beforeOf(0);
    for (const [index, value] of [MAGIC, VERSION, 4096].entries()) bytes.setUint32(index * 4, value);
    storeAt(16, salts);
    mended = sum(log, 0, 24, [0, 0]);
    storeAt(24, mended);
    isChanged = true;
  }
  let whole = 0;
  for (let page = 0; page < count; page += 1) {
    const start = startOf(page);
    let next = after(old, page);
    if (page >= whole && !(isCurrent(page) && isSame(next, sumsOf(page)))) {
      // Where the next page tells the same, this one is as it was written, and only its salts or sums are damaged.
      if (!(isCurrent(page + 1) && isSame(next, beforeOf(page + 1)))) {
        whole = [page + 1, page + 2, page + 3].find(followsOn) ?? 0;
        // A damaged head can pass for the end of a transaction that has none.
        const isEnd = whole === page + 1 && headOf(page, old, sumsOf(page))[1] > 0;
        if (whole === 0 || !(isEnd || isConfirmed(whole))) break;
      }
      isChanged = true;
    }
    if (page < whole) {
      // The sums may be damaged themselves. Then the next page tells them, unless its own head is damaged too.
      const isLast = page + 1 === whole;
      const told = isLast ? sumsOf(page) : beforeOf(page + 1);
      if (!isSame(next, told)) {
        const isTold = isLast || !isLikely(page + 1, toldHead(page + 1, sumsOf(page)));
        next = isTold ? told : sumsOf(page);
        for (const [index, value] of headOf(page, old, next).entries()) bytes.setUint32(start + index * 4, value);
      }
    }
    old = next;
    if (!isChanged) {
      mended = next;
      continue;
    }
    mended = after(mended, page);
    storeAt(start + 8, salts);
    storeAt(start + 16, mended);
  }
  return isChanged;
}

function isSame([a, b]: Sums, [c, d]: Sums): boolean {
  return a === c && b === d;
}

function wordsOf(log: Uint8Array<ArrayBuffer>, from: number, to: number): Int32Array {
  return new Int32Array(log.buffer, log.byteOffset + from, (to - from) / 4);
}

function sum(log: Uint8Array<ArrayBuffer>, from: number, to: number, [first, second]: Sums): Sums {
  const words = wordsOf(log, from, to);
  let [a, b] = [first, second];
  for (let at = 0; at < words.length; at += 2) {
    a = (a + (words[at] ?? 0) + b) | 0;
    b = (b + (words[at + 1] ?? 0) + a) | 0;
  }
  return [a, b];
}

/** The way back: what the sums were before these bytes. */
function unsum(log: Uint8Array<ArrayBuffer>, from: number, to: number, [last, second]: Sums): Sums {
  const words = wordsOf(log, from, to);
  let [a, b] = [last, second];
  for (let at = words.length - 2; at >= 0; at -= 2) {
    b = (b - (words[at + 1] ?? 0) - a) | 0;
    a = (a - (words[at] ?? 0) - b) | 0;
  }
  return [a, b];
}
