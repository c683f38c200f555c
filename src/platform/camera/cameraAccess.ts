import { Camera } from 'expo-camera';
import { Linking } from 'react-native';

/** Once access is refused, it can only be changed in the device's settings. */
export type CameraAccess = 'granted' | 'askable' | 'refused';

// Only a question tells: until then Android describes a permission that was given "only this time" as refused for good.
let refused = false;

export async function readCameraAccess(): Promise<CameraAccess> {
  const { granted } = await Camera.getCameraPermissionsAsync();
  return granted ? 'granted' : withoutCamera();
}

export async function askForCamera(): Promise<CameraAccess> {
  const { granted, canAskAgain } = await Camera.requestCameraPermissionsAsync();
  refused = !canAskAgain;
  return granted ? 'granted' : withoutCamera();
}

/** Null where only people can open them. */
export const openAppSettings: (() => Promise<void>) | null = () => {
  refused = false;
  return Linking.openSettings();
};

function withoutCamera(): CameraAccess {
  return refused ? 'refused' : 'askable';
}
