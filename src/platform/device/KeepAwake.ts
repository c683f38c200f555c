import { useKeepAwake } from 'expo-keep-awake';

/** Keeps the screen on while it is drawn. */
export function KeepAwake(): null {
  useKeepAwake(undefined, { suppressDeactivateWarnings: true });
  return null;
}
