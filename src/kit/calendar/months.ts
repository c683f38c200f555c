export interface DayRange {
  from: string;
  /** Null while the range is open, until the second day is picked. */
  to: string | null;
}

/** An empty cell for each weekday before the 1st (weeks start on Sunday), then the days of the month. */
export function monthGrid(year: number, month1: number): (string | null)[] {
  const month = monthKey(year, month1);
  const first = new Date(`${month}-01T00:00:00.000Z`);
  const last = new Date(first);
  last.setUTCMonth(month1, 0);
  const days = Array.from(
    { length: last.getUTCDate() },
    (_, index) => `${month}-${String(index + 1).padStart(2, '0')}`,
  );
  return [...Array<null>(first.getUTCDay()).fill(null), ...days];
}

/** It stops at January of the year 0, where day keys begin. */
export function shiftMonth(year: number, month1: number, n: number): { year: number; month1: number } {
  const months = Math.max(0, year * 12 + month1 - 1 + n);
  return { year: Math.floor(months / 12), month1: (months % 12) + 1 };
}

/** "2024-03", which every day key of that month starts with. */
export function monthKey(year: number, month1: number): string {
  return `${String(year).padStart(4, '0')}-${String(month1).padStart(2, '0')}`;
}

export function inRange(day: string, from: string, to: string): boolean {
  return from <= day && day <= to;
}

/** The second tap closes a range in date order; any other tap starts a new one. */
export function selectDayInRange(selection: DayRange | null, day: string): DayRange {
  if (!selection || selection.to !== null) return { from: day, to: null };
  const { from } = selection;
  return day < from ? { from: day, to: from } : { from, to: day };
}
