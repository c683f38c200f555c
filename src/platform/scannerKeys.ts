/** Android tells an app what a field holds, and not the keys that came to it. */
export function watchScannerKeys(): void {}

export function scannedCode(): string | null {
  return null;
}
