/** The error of a request whose content the backend refuses: the message, on a field if it belongs to one. */
export function refusal(message: string, field?: string) {
  return { response: { status: 422, data: { message, ...(field && { errors: { [field]: [message] } }) } } };
}
