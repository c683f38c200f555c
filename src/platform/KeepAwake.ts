import { useKeepAwake } from 'expo-keep-awake';

/** While it is drawn, the screen stays lit. */
export function KeepAwake(): null {
  useKeepAwake(undefined, { suppressDeactivateWarnings: true });
  return null;
}
