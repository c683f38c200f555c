/** Android asks only twice, and takes the permission back from an app that nobody has used for months. */
export const ALLOW_BLUETOOTH = 'Allow “Nearby devices” for this app in the device’s settings.';
