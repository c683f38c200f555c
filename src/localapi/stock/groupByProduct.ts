/** The result of `read` for each row, grouped by product in the order of the rows. */
export function groupByProduct<R extends { product_id: string }, T>(
  rows: readonly R[],
  read: (row: R) => T,
): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const row of rows) {
    const group = groups.get(row.product_id);
    if (group) group.push(read(row));
    else groups.set(row.product_id, [read(row)]);
  }
  return groups;
}
