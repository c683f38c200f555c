/** Adds to these sums, column by column, what was read in parts. */
export function addUp<Name extends string>(
  before: Readonly<Record<Name, number>>,
  rows: readonly Readonly<Record<NoInfer<Name>, number>>[],
): Record<Name, number> {
  const sums: Record<Name, number> = { ...before };
  for (const row of rows) for (const name in before) sums[name] += row[name];
  return sums;
}
