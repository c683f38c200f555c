// The build that the journeys and the measurements in a browser run on.
import { exportWeb } from './run.mjs';

const server = `http://localhost:${process.env.JOURNEYS_SERVER_PORT ?? 8000}`;
exportWeb(process.env.JOURNEYS_BUILD ?? 'dist-journeys', {
  EXPO_PUBLIC_GALLERY: '1',
  EXPO_PUBLIC_API_BASE_URL: server,
});
