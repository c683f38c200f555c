/** The text fields of a multipart form; of two with one name the later one stays. */
export function fieldsFrom(form: FormData | null): Record<string, string> {
  const fields: Record<string, string> = Object.create(null);
  for (const [name, value] of form?.entries() ?? []) {
    if (typeof value === 'string') fields[name] = value;
  }
  return fields;
}
