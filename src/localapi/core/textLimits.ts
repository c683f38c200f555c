import { invalid } from './replies';

const TEXT_MAX = 2000;
const TEXT_LIMITS = new Map([
  ['name', 255],
  ['category', 255],
  ['first_name', 100],
  ['last_name', 100],
  ['company_name', 255],
  ['email', 255],
  ['phone', 50],
  ['mobile', 50],
  ['tin', 50],
  ['vendor', 255],
  ['reference_no', 255],
  ['contact_person', 255],
  ['sku', 100],
  ['barcode', 100],
  ['address_line1', 255],
  ['address_line2', 255],
  ['city', 100],
]);

/** Refuses the first text that is longer than its field allows, at any depth. Drawn signatures have no limit. */
export function assertTextLengths(value: unknown, prefix = ''): void {
  if (typeof value !== 'object' || value === null) return;
  for (const [name, entry] of Object.entries(value)) {
    if (Array.isArray(value)) assertTextLengths(entry, `${prefix}${name}.`);
    else if (name === 'signature') continue;
    else if (typeof entry === 'string') {
      const refusal = lengthRefusal(name, entry);
      if (refusal !== null) invalid(prefix + name, refusal);
    } else assertTextLengths(entry, `${prefix}${name}.`);
  }
}

/** Why a text is too long for its field, or null. */
export function lengthRefusal(name: string, text: string): string | null {
  const limit = TEXT_LIMITS.get(name) ?? TEXT_MAX;
  if (text.length <= limit || Array.from(text.trim()).length <= limit) return null;
  return `The ${name.replaceAll('_', ' ')} must not be greater than ${limit} characters.`;
}
