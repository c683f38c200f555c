type Reply = readonly [status: number, body: unknown];

/** What a server answers, by the end of the address. Anything else gets no answer, because the phone has no network. */
export const replies: Record<string, Reply> = {};

export function replyTo(url: string): Reply | undefined {
  const path = url.replace(/\?.*/, '');
  return Object.entries(replies).find(([end]) => path.endsWith(end))?.[1];
}
