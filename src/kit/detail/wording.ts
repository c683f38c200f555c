/** "partial" as a label: "Partial". */
export function capitalize<Word extends string | undefined>(word: Word): Word | string {
  return word ? word.charAt(0).toUpperCase() + word.slice(1) : word;
}

/** "net_30" as people write it: "Net 30". */
export function titleCase(key: string): string {
  return key.replace(/[_-]+/g, ' ').replace(/(?<!\S)\S/g, (letter) => letter.toUpperCase());
}
