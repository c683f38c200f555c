/** What a request rejects with when the backend refuses its content: the message, on a field if it belongs to one. */
export function refusal(message: string, field?: string) {
  return { response: { status: 422, data: { message, ...(field && { errors: { [field]: [message] } }) } } };
}
