import { requireNativeModule } from 'expo';

interface CameraCheckModule {
  findsCamera(): Promise<boolean>;
}

/** Whether any camera answers. Without one, the camera library's view ends the app; from its version 57 on, it doesn't. */
export async function findsCamera(): Promise<boolean> {
  return requireNativeModule<CameraCheckModule>('CameraCheck').findsCamera();
}

/** Android's camera stops with its view. */
export function watchCameraStart(): () => void {
  return () => {};
}
