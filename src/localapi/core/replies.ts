/** A success with a status of its own. Handlers that return plain data answer with 200. */
export class Reply {
  constructor(
    readonly data: unknown,
    readonly status = 200,
  ) {}
}

/** A refusal in the form that the server uses. `errors` lists fields, or rows in the case of the product import. */
export class HttpError extends Error {
  override name = 'HttpError';

  constructor(
    readonly status: number,
    message: string,
    readonly errors?: unknown,
    readonly errorCode?: string,
  ) {
    super(message);
  }
}

export function ok(data: unknown, status = 200): Reply {
  return new Reply(data, status);
}

export function fail(status: number, message: string, errors?: unknown, errorCode?: string): never {
  throw new HttpError(status, message, errors, errorCode);
}

export function invalid(field: string, message: string): never {
  throw new HttpError(422, message, { [field]: [message] });
}

export function notFound(thing: string): never {
  throw new HttpError(404, `${thing} not found.`);
}
