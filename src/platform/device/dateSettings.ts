import { startActivityAsync } from 'expo-intent-launcher';

/** Opens the place where the device's date is set; null where an app can't. */
export const openDateSettings: (() => void) | null = () => {
  startActivityAsync('android.settings.DATE_SETTINGS').catch(() => {});
};
