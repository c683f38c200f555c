import { Appearance } from 'react-native';

/** Makes the device's own parts (keyboard, pickers, status bar) follow the app's choice. */
export function setDeviceAppearance(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'unspecified' : choice);
}
