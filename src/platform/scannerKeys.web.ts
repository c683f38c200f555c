/** Keys closer together are a scanner's. A busy device may still hold up some of them. */
const QUICK_MS = 60;
const PAUSE_MS = 300;
const SHORTEST_CODE = 6;

const NONE = { code: '', quick: 0, at: -Infinity };
let typed = NONE;
let scanned: string | null = null;
const strayScans = new Set<(code: string) => void>();

/** A scanner is a keyboard that ends with Enter, which would press whatever button has the focus. */
export function watchScannerKeys(): void {
  document.addEventListener('keydown', readKey, true);
}

/** What a scanner has typed, while its Enter is being handled. */
export function scannedCode(): string | null {
  return scanned;
}

/** Tells of every code that no field has taken, until the result is called. */
export function hearStrayScans(hear: (code: string) => void): () => void {
  strayScans.add(hear);
  return () => void strayScans.delete(hear);
}

function readKey(event: KeyboardEvent): void {
  const { key, repeat, target, timeStamp: at } = event;
  const { code, quick } = at - typed.at < PAUSE_MS ? typed : NONE;
  scanned = null;
  if (key.length === 1) {
    const isQuick = at - typed.at < QUICK_MS && !repeat;
    typed = { code: code + key, quick: quick + (isQuick ? 1 : 0), at };
  } else if (key === 'Enter') {
    typed = NONE;
    if (code.length < SHORTEST_CODE || 2 * quick < code.length) return;
    scanned = code;
    if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return;
    event.preventDefault();
    event.stopPropagation();
    for (const hear of strayScans) hear(code);
  }
}
