/** How the device is used: "online" with a server, "offline" as a complete system of its own. */
export type AppMode = 'online' | 'offline';

let active: AppMode | null = null;

/** Only called by the mode gate, before it draws anything below it. */
export function setActiveMode(mode: AppMode | null): void {
  active = mode;
}

export function isLocalBackend(): boolean {
  return active === 'offline';
}

/** The word for a sales document. */
export function docNoun(): 'order' | 'invoice' {
  return isLocalBackend() ? 'order' : 'invoice';
}

/** The name of a receiving document. */
export function receiptDocName(style: 'lower' | 'Sentence' | 'Title' = 'lower'): string {
  const [first, second] = isLocalBackend() ? ['purchase', 'order'] : ['goods', 'receipt'];
  return `${style === 'lower' ? first : capital(first)} ${style === 'Title' ? capital(second) : second}`;
}

/** The path of a sales document's screen. */
export function docHref(id: string): `/online/order/${string}` | `/online/invoice/${string}` {
  return isLocalBackend() ? `/online/order/${id}` : `/online/invoice/${id}`;
}

function capital(word: string): string {
  return word.charAt(0).toUpperCase() + word.slice(1);
}
