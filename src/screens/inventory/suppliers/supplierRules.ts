import type { SupplierDraft } from '@/client/inventory/suppliers';
import { digits } from '@/rules/digits';

/** What a change of a supplier needs. */
export const CHANGING_SUPPLIERS = ['inventory.adjust', 'inventory.receive'] as const;

export function supplierEmailOk(email: string): boolean {
  return email.trim() === '' || /^\S+@\S+\.\S+$/.test(email.trim());
}

export function supplierPhoneOk(phone: string): boolean {
  return phone.trim() === '' || digits(phone).length >= 7;
}

/** What is wrong with each field. */
export function supplierErrors({ name, phone, email }: SupplierDraft) {
  return {
    name: name.trim() === '' ? 'Enter the supplier name' : undefined,
    phone: supplierPhoneOk(phone) ? undefined : 'Enter at least 7 digits',
    email: supplierEmailOk(email) ? undefined : 'That doesn’t look like an email',
  };
}

/** What keeps a supplier from being saved: the first thing to mend, or null. */
export function supplierProblem({ name, phone, email }: SupplierDraft): string | null {
  if (name.trim() === '') return 'Enter the supplier name.';
  if (!supplierPhoneOk(phone)) return 'Phone needs at least 7 digits.';
  if (!supplierEmailOk(email)) return 'Email looks invalid.';
  return null;
}
