import { ExpoRoot } from 'expo-router';
import { ctx } from 'expo-router/_ctx';

import { gallerySection } from './gallerySection';

// A release must not contain this code: the bundler removes the branch together with what it requires.
const Gallery =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? (require('./JourneysGallery') as typeof import('./JourneysGallery')).JourneysGallery
    : null;

export function PagesRouter() {
  if (Gallery && gallerySection !== null) return <Gallery section={gallerySection} />;
  return <ExpoRoot context={ctx} location={globalThis.location?.href} />;
}
