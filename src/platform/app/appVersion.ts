import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';

/** The installed version; a browser has only the one that the app was built with. */
export const appVersion = nativeApplicationVersion ?? Constants.expoConfig?.version ?? '';

/** Counts the builds of a version; a browser has none. */
export const appBuild = nativeBuildVersion ?? '';
