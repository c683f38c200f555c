/** A refusal with a message for the person at the device. A request answers it with status 422. */
export class UserError extends Error {
  override name = 'UserError';
}
