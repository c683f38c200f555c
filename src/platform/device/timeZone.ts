import { AppState } from 'react-native';

/**
 * Follows a change of the device's time zone. The phone's script engine only hears of it when it is asked for a date that
 * it hasn't seen yet.
 */
export function watchTimeZone(): void {
  AppState.addEventListener('change', () => void new Date(Math.random() * 2 ** 41).getTimezoneOffset());
}
