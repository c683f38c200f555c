import { expect, test, vi } from 'vitest';

import { askForCamera, openAppSettings, readCameraAccess } from './cameraAccess';

// A permission that was given "only this time" and one refused for good, as Android describes both.
const answer = async () => ({ granted: false, canAskAgain: false });

vi.mock('expo-camera', () => ({
  Camera: { getCameraPermissionsAsync: () => answer(), requestCameraPermissionsAsync: () => answer() },
}));
vi.mock('react-native', () => ({ Linking: { openSettings: async () => {} } }));

test('the camera counts as refused only after it was asked for, until the settings were opened', async () => {
  expect(await readCameraAccess()).toBe('askable');
  expect(await askForCamera()).toBe('refused');
  expect(await readCameraAccess()).toBe('refused');
  await openAppSettings?.();
  expect(await readCameraAccess()).toBe('askable');
});
