import { Camera, type PermissionResponse } from 'expo-camera';
import { Linking } from 'react-native';

/** Once it is refused, only the device's settings can change it. */
export type CameraAccess = 'granted' | 'askable' | 'refused';

export async function readCameraAccess(): Promise<CameraAccess> {
  return access(await Camera.getCameraPermissionsAsync());
}

export async function askForCamera(): Promise<CameraAccess> {
  return access(await Camera.requestCameraPermissionsAsync());
}

export function openAppSettings(): Promise<void> {
  return Linking.openSettings();
}

function access({ granted, canAskAgain }: PermissionResponse): CameraAccess {
  if (granted) return 'granted';
  return canAskAgain ? 'askable' : 'refused';
}
