const SIGNS = "ÁáÉéÍíÑñÓóÚú.’'";

/**
 * A text, or a pattern for it, as people type it in a hurry: without these signs, or their accents. Names that were copied
 * may hold wide gaps and hard blanks, too.
 */
export function plainSql(text: string, signs = SIGNS): string {
  return Array.from(signs)
    .concat('\u00A0', '  ')
    .reduce((sql, sign) => `replace(${sql}, '${sign.replace("'", "''")}', '${plain(sign)}')`, text);
}

function plain(sign: string): string {
  return sign.trim() === '' ? ' ' : sign.normalize('NFD').replace(/\W/g, '');
}
