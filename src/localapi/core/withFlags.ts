/** A record as SQLite stores it, with 1 and 0 for true and false. */
export type Stored<Shown> = { [Field in keyof Shown]: Shown[Field] extends boolean ? number : Shown[Field] };

/** The rows with these columns as true or false, which SQLite gives as 1 or 0. */
export function withFlags<Row extends object>(rows: Row[], ...flags: (keyof Row & string)[]): Row[] {
  for (const row of rows) {
    for (const flag of flags) Object.assign(row, { [flag]: Number(row[flag]) === 1 });
  }
  return rows;
}
