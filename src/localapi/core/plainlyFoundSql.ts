const SIGNS = "ÁáÉéÍíÑñÓóÚúÜü.’'";

/**
 * The condition that a pattern finds a stored text as people type it in a hurry: without these signs, or their accents.
 * Names that were copied may hold wide gaps and hard blanks, too. `accented` is the part of the text that may have accents:
 * replacing them takes far longer than seeing that there are none.
 */
export function plainlyFoundSql(text: string, pattern: string, signs = SIGNS, accented = text): string {
  const stored = `iif(octet_length(${accented}) = length(${accented}),
    ${plainSql(text, signs.replace(/[^.']/g, ''))}, ${plainSql(text, `${signs}\u00A0`)})`;
  return `${stored} LIKE ${plainSql(pattern, `${signs}\u00A0`)} ESCAPE '!'`;
}

function plainSql(text: string, signs: string): string {
  return Array.from(signs)
    .concat('  ')
    .reduce((sql, sign) => `replace(${sql}, '${sign.replace("'", "''")}', '${plain(sign)}')`, text);
}

function plain(sign: string): string {
  if (sign === '”') return '"';
  return sign.trim() === '' ? ' ' : sign.normalize('NFD').replace(/\W/g, '');
}
