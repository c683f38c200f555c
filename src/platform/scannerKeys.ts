/** Android tells an app what a field holds, and not the keys that came to it. */
export function watchScannerKeys(): void {}

/** Not known here, as against null: then a person has typed. */
export function scannedCode(): string | null | undefined {
  return undefined;
}
