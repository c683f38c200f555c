import { requireOptionalNativeModule } from 'expo';

interface CameraCheckModule {
  findsCamera(): Promise<boolean>;
}

/**
 * Whether any camera answers. Without one, the camera library's view ends the app; from its version 57 on, it doesn't.
 * Where this can't be asked, the camera is tried.
 */
export async function findsCamera(): Promise<boolean> {
  return (await requireOptionalNativeModule<CameraCheckModule>('CameraCheck')?.findsCamera()) ?? true;
}

/** Android's camera stops with its view. */
export function watchCameraStart(): () => void {
  return () => {};
}
