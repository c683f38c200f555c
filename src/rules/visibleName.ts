/** A name as people see it: without signs that show nothing, and with one blank where there are several. */
export function visibleName(name: string): string {
  return name
    .normalize('NFKC')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .replace(/[\s\p{Cc}\u2800]+/gu, ' ')
    .trim();
}
