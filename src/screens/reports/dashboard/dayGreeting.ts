import { MONTHS, WEEKDAYS } from '@/rules/businessTime';

/** By the device's own clock, as the person who reads it. */
export function greeting(now: Date, name: string): string {
  const hour = now.getHours();
  const part = hour < 12 ? 'morning' : hour < 18 ? 'afternoon' : 'evening';
  return `Good ${part}, ${name}`;
}

/** Wednesday, December 23, 2026. */
export function longDay(now: Date): string {
  return `${WEEKDAYS[now.getDay()]}, ${MONTHS[now.getMonth()]} ${now.getDate()}, ${now.getFullYear()}`;
}
