/** When a message was written, on this device's clock. Today's messages only show the time. */
export function timeLabel(createdAt: string, now = new Date()): string {
  const written = new Date(createdAt);
  if (Number.isNaN(written.getTime())) return '';
  const day: Intl.DateTimeFormatOptions =
    written.toDateString() === now.toDateString() ? {} : { month: 'short', day: 'numeric' };
  return written.toLocaleString(undefined, { ...day, hour: 'numeric', minute: '2-digit' });
}
