import { createContext } from 'react';
import type { TextInput } from 'react-native';

const PRECEDING = 2;
const FOLLOWING = 4;

/** The text fields of a form, through which the Enter key moves. */
export class FieldChain {
  private readonly fields = new Set<TextInput>();
  private end: (() => void) | undefined;

  add(field: TextInput): () => void {
    this.fields.add(field);
    return () => this.fields.delete(field);
  }

  /** What the Enter key does in the last field. */
  endWith(end: (() => void) | undefined): void {
    this.end = end;
  }

  focusFirst(): void {
    this.inOrder()[0]?.focus();
  }

  goOnFrom(field: TextInput): void {
    const fields = this.inOrder();
    const next = fields[fields.indexOf(field) + 1];
    if (next) next.focus();
    else if (this.end) this.end();
    else field.blur();
  }

  private inOrder(): TextInput[] {
    return [...this.fields].sort(inReadingOrder);
  }
}

function inReadingOrder(a: TextInput, b: TextInput): number {
  const place = a.compareDocumentPosition(b);
  // oxlint-disable-next-line no-bitwise
  return (place & FOLLOWING ? -1 : 0) + (place & PRECEDING ? 1 : 0);
}

export const FieldChainContext = createContext<FieldChain | null>(null);
