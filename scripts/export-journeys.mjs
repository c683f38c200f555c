// The build that the journeys and the measurements in a browser run on.
import { exportWeb } from './run.mjs';

exportWeb(process.env.JOURNEYS_BUILD ?? 'dist-journeys', { EXPO_PUBLIC_GALLERY: '1' });
