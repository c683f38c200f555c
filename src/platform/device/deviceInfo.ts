import Constants from 'expo-constants';
import { Platform } from 'react-native';

/** What the owner calls this device, or its model. */
export const deviceName = Constants.deviceName ?? '';

export const deviceSystem = `Android ${Platform.Version}`;
