import { Camera, PermissionStatus } from 'expo-camera';

import type { CameraAccess } from './cameraAccess';

export async function readCameraAccess(): Promise<CameraAccess> {
  const { granted, status } = await Camera.getCameraPermissionsAsync();
  if (granted) return 'granted';
  return status === PermissionStatus.DENIED ? 'refused' : 'askable';
}

/** Whoever only closes the browser's question is asked again. */
export async function askForCamera(): Promise<CameraAccess> {
  const { granted } = await Camera.requestCameraPermissionsAsync();
  return granted ? 'granted' : readCameraAccess();
}

export const openAppSettings = null;
