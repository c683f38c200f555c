import Constants from 'expo-constants';

/** The browser's name. */
export const deviceName = Constants.deviceName ?? '';

export const deviceSystem = '';
