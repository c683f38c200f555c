/** The camera library tells a browser's failures itself. */
export async function findsCamera(): Promise<boolean> {
  return true;
}

/**
 * The camera library forgets a camera that starts only after its view is gone. Call this before the view asks for one,
 * and the result when it goes: that stops whatever was asked for meanwhile, also if it starts later.
 */
export function watchCameraStart(): () => void {
  const { mediaDevices } = navigator;
  const start = mediaDevices.getUserMedia.bind(mediaDevices);
  const asked: Promise<MediaStream>[] = [];
  mediaDevices.getUserMedia = (wanted) => {
    const camera = start(wanted);
    asked.push(camera);
    return camera;
  };
  return () => {
    // The browser's own function shows again.
    Reflect.deleteProperty(mediaDevices, 'getUserMedia');
    for (const camera of asked) void camera.then(stop, () => {});
  };
}

function stop(camera: MediaStream): void {
  for (const track of camera.getTracks()) track.stop();
}
