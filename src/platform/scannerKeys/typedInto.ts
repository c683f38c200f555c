/** What was typed or inserted to change the text of a field. Nothing if something was only removed. */
export function typedInto(before: string, text: string): string {
  const more = text.length - before.length;
  // The first key replaces a selected text.
  if (more <= 0) return text.length === 1 ? text : '';
  let start = 0;
  while (start < before.length && before[start] === text[start]) start += 1;
  return text.endsWith(before.slice(start)) ? text.slice(start, start + more) : text;
}
