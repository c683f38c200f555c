/** A record as SQLite stores it, with 1 and 0 for true and false. */
export type Stored<Shown> = { [Field in keyof Shown]: Shown[Field] extends boolean ? number : Shown[Field] };

/** Turns columns that SQLite returns as 1 or 0 into true or false. */
export function withFlags<Row extends object>(rows: Row[], ...flags: (keyof Row & string)[]): Row[] {
  for (const row of rows) {
    for (const flag of flags) Object.assign(row, { [flag]: Number(row[flag]) === 1 });
  }
  return rows;
}
