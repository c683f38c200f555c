import { fieldErrors } from '@/client/http/errors';
import type { JsonObject } from '@/rules/jsonObject';
import { record } from '@/rules/wire';

/** What the backend refused about a field of a draft. */
interface Refusal {
  /** The name of the field in the draft: the backend's `contact_person` is the draft's `contactPerson`. */
  field: string;
  text: string;
  /** The refused value. */
  value: unknown;
}

export function readRefusals(error: unknown, draft: object): Refusal[] {
  return Object.entries(fieldErrors(error)).map(([name, text]) => {
    const field = name.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());
    return { field, text, value: valueOf(draft, field) };
  });
}

/** A refusal shows until its field is changed. If the draft has no such field, until anything is. */
export function standing(refusals: readonly Refusal[], draft: object): Refusal[] {
  return refusals.filter(({ field, value }) => JSON.stringify(valueOf(draft, field)) === JSON.stringify(value));
}

function valueOf(draft: object, field: string): unknown {
  return field in draft ? record<JsonObject>(draft)[field] : draft;
}
