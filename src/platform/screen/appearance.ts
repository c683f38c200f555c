import { requireOptionalNativeModule } from 'expo';
import { Appearance } from 'react-native';

/** The native part of expo-navigation-bar. */
interface NavigationBar {
  setStyle(buttons: 'light' | 'dark'): Promise<void>;
}

const navigationBar = requireOptionalNativeModule<NavigationBar>('ExpoNavigationBar');

// Android chooses the colours of its buttons' bar only once, when the app opens.
Appearance.addChangeListener(({ colorScheme }) => {
  navigationBar?.setStyle(colorScheme === 'dark' ? 'light' : 'dark').catch(() => {});
});

/** Makes the device's own parts (keyboard, pickers, system bars) follow the app's choice. */
export function setDeviceAppearance(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'unspecified' : choice);
}
