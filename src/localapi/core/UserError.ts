/** A refusal in words for the person at the device; a request answers it with status 422. */
export class UserError extends Error {
  override name = 'UserError';
}
