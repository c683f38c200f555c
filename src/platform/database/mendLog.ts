// SQLite writes each change to a log first (`-wal`), and copies it into the database later. The log begins with a head.
// Then come pages, each with a head of its own: which page of the database it is, how many pages the database has if a
// transaction ends here (otherwise 0), two salts, and two sums over everything up to here. SQLite starts the log anew
// from time to time, with new salts: pages with other ones are left over from before.

const LOG_HEAD = 32;
const PAGE_HEAD = 24;
export const PAGE = 4096;
const HEAD_AND_PAGE = PAGE_HEAD + PAGE;
const MAGIC = 0x377f0682;
/** No shop's database has more: some 16 GB. */
const MOST_PAGES = 2 ** 22;

type Pair = readonly [number, number];

/** Whether a log may hold more than the pages that SQLite has read. This looks at a few bytes only. */
export function mayHoldMore(
  size: number,
  pagesRead: number,
  read: (from: number, length: number) => Uint8Array,
): boolean {
  const next = LOG_HEAD + pagesRead * HEAD_AND_PAGE;
  if (pagesRead < 0 || size < next + HEAD_AND_PAGE) return false;
  // The log's own head may be damaged.
  if (pagesRead === 0) return true;
  const salts = String(read(16, 8));
  return [next, next + HEAD_AND_PAGE].some((start) => String(read(start + 8, 8)) === salts);
}

/**
 * SQLite reads its log up to the first wrong byte and ignores the rest. That is right after a power cut, which leaves
 * the last transaction half written. But if a transaction behind the wrong byte was complete, the log is damaged, and
 * the shop would lose sales, or mix old data with new.
 *
 * In that case this corrects the sums ("mended"), so that SQLite reads the whole log. SQLite then notices by itself when
 * the content of a page is damaged, and often a later copy of that page replaces it anyway. Only when nobody can tell
 * which page is damaged, the log can't be used ("lost").
 */
export function mendLog(
  log: Uint8Array<ArrayBuffer>,
  pagesRead: number,
  isInDatabase: (number: number, page: Uint8Array) => boolean,
): 'fine' | 'mended' | 'lost' {
  const bytes = new DataView(log.buffer, log.byteOffset, log.length);
  const startOf = (page: number) => LOG_HEAD + page * HEAD_AND_PAGE;
  const contentOf = (page: number) => log.subarray(startOf(page) + PAGE_HEAD, startOf(page + 1));
  const pairAt = (at: number): Pair => [bytes.getInt32(at), bytes.getInt32(at + 4)];
  const storeAt = (at: number, [a, b]: Pair) => {
    bytes.setInt32(at, a);
    bytes.setInt32(at + 4, b);
  };
  const headOf = (page: number) => pairAt(startOf(page));
  const sumsOf = (page: number) => pairAt(startOf(page) + 16);

  const firstSums = sum(log.subarray(0, 24), [0, 0]);
  if (bytes.getUint32(0) !== MAGIC || !isSame(firstSums, pairAt(24))) return 'lost';
  const salts = pairAt(16);
  const isCurrent = (page: number) => isSame(pairAt(startOf(page) + 8), salts);
  let count = Math.floor((log.length - LOG_HEAD) / HEAD_AND_PAGE);
  while (count > pagesRead && !isCurrent(count - 1)) count -= 1;

  const sumsAfter = (page: number, before: Pair) =>
    sum(contentOf(page), sum(log.subarray(startOf(page), startOf(page) + 8), before));
  const fits = (page: number, before: Pair) =>
    page < count && isCurrent(page) && isSame(sumsAfter(page, before), sumsOf(page));

  const sumsRead = pagesRead > 0 ? sumsOf(pagesRead - 1) : firstSums;
  /** What is known of each page that SQLite hasn't read. */
  const heads = new Map<number, Pair>();
  const whole = new Set<number>();
  let sums = sumsRead;
  for (let page = pagesRead; page < count; page += 1) {
    const next = sumsAfter(page, sums);
    // If the next page fits, only the salts or sums of this one are damaged.
    if (fits(page, sums) || fits(page + 1, next)) {
      whole.add(page);
      heads.set(page, headOf(page));
      sums = next;
    } else {
      // Either the content is damaged or the head. With the right head the sums would fit.
      const [head, other] = [headOf(page), headFor(contentOf(page), sums, sumsOf(page))].filter(isPossible);
      if (head && !other) heads.set(page, head);
      sums = sumsOf(page);
    }
  }

  // SQLite may write the last page of a transaction twice. It doesn't matter if the second one is torn.
  const isTwice = pagesRead > 0 && isSame(headOf(pagesRead), headOf(pagesRead - 1));
  /** The last page that was safely on the disk: another one was written after it, or it was copied to the database. */
  let end = -1;
  let commit = -1;
  for (let page = count - 1; page >= pagesRead + (isTwice ? 1 : 0) && end < 0; page -= 1) {
    const [number, size] = heads.get(page) ?? [0, 0];
    if (size > 0) commit = page;
    if (size > 0 && fits(page + 1, sumsOf(page))) end = page;
    else if (whole.has(page) && isInDatabase(number, contentOf(page))) {
      if (commit < 0) return 'lost';
      end = commit;
    }
  }
  if (end < 0) return 'fine';

  sums = sumsRead;
  for (let page = pagesRead; page <= end || whole.has(page); page += 1) {
    const head = heads.get(page);
    if (!head) return 'lost';
    storeAt(startOf(page), head);
    storeAt(startOf(page) + 8, salts);
    sums = sumsAfter(page, sums);
    storeAt(startOf(page) + 16, sums);
  }
  return 'mended';
}

function isSame([a, b]: Pair, [c, d]: Pair): boolean {
  return a === c && b === d;
}

function isPossible([number, size]: Pair): boolean {
  return number > 0 && number <= MOST_PAGES && size >= 0 && size <= MOST_PAGES;
}

function wordsOf(bytes: Uint8Array<ArrayBuffer>): Int32Array {
  return new Int32Array(bytes.buffer, bytes.byteOffset, bytes.length / 4);
}

/** SQLite's checksum, which goes on from the sums before these bytes. */
function sum(bytes: Uint8Array<ArrayBuffer>, [first, second]: Pair): Pair {
  const words = wordsOf(bytes);
  let [a, b] = [first, second];
  for (let at = 0; at < words.length; at += 2) {
    a = (a + (words[at] ?? 0) + b) | 0;
    b = (b + (words[at + 1] ?? 0) + a) | 0;
  }
  return [a, b];
}

/** The head with which a page leads from the sums before it to those after it: the checksum, calculated backwards. */
function headFor(content: Uint8Array<ArrayBuffer>, [a, b]: Pair, after: Pair): Pair {
  const words = wordsOf(content);
  let [c, d] = after;
  for (let at = words.length - 2; at >= 0; at -= 2) {
    d = (d - (words[at + 1] ?? 0) - c) | 0;
    c = (c - (words[at] ?? 0) - d) | 0;
  }
  const head = new DataView(new Int32Array([c - a - b, d - b - c]).buffer);
  return [head.getInt32(0), head.getInt32(4)];
}
