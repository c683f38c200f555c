export type JsonObject = Record<string, unknown>;

export function isObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The object in a stored JSON text, or null if it is missing, unreadable or something else. */
export function parseJsonObject(text: string | null): JsonObject | null {
  const value = parseJson(text);
  return isObject(value) ? value : null;
}

/** The same for a list. */
export function parseJsonList(text: string | null): unknown[] | null {
  const value = parseJson(text);
  return Array.isArray(value) ? value : null;
}

function parseJson(text: string | null): unknown {
  if (text === null) return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
