import { nativeBuildVersion } from 'expo-application';
import { updateId } from 'expo-updates';

/** Another one with each release, also of code over the air. */
export const codeVersion = `${nativeBuildVersion} ${updateId}`;
