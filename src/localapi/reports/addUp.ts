/** Adds up what was read in parts: one row for each value of a column, or a single row, with the sums of all numbers. */
export function addUp<Row extends object>(rows: readonly Row[], by?: keyof Row): Row[] {
  const sums = new Map<unknown, Row>();
  for (const row of rows) {
    const before = sums.get(by && row[by]);
    sums.set(by && row[by], before ? plus(before, row) : row);
  }
  return [...sums.values()];
}

function plus<Row extends object>(sum: Row, row: Row): Row {
  const before = new Map<string, unknown>(Object.entries(sum));
  const sums = Object.entries(row).map(([name, value]: [string, unknown]) => [
    name,
    typeof value === 'number' ? value + Number(before.get(name)) : value,
  ]);
  return Object.assign({}, sum, Object.fromEntries(sums));
}
