import { fieldErrors } from '@/client/http/errors';
import { record } from '@/rules/wire';

/** What the backend had against a field of a draft. */
interface Refusal {
  /** As the draft calls it: the backend's `contact_person` is its `contactPerson`. */
  field: string;
  text: string;
  /** What it held. */
  value: unknown;
}

export function readRefusals(error: unknown, draft: object): Refusal[] {
  return Object.entries(fieldErrors(error)).map(([name, text]) => {
    const field = name.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());
    return { field, text, value: valueOf(draft, field) };
  });
}

/** A refusal holds until its field is changed, or anything where the draft has no such field. */
export function standing(refusals: readonly Refusal[], draft: object): Refusal[] {
  return refusals.filter(({ field, value }) => JSON.stringify(valueOf(draft, field)) === JSON.stringify(value));
}

function valueOf(draft: object, field: string): unknown {
  return field in draft ? record(draft)[field] : draft;
}
