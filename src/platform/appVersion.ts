import { nativeApplicationVersion } from 'expo-application';
import Constants from 'expo-constants';

/** The installed version; a browser has only the one that the app was built with. */
export const appVersion = nativeApplicationVersion ?? Constants.expoConfig?.version ?? '';
