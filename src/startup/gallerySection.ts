/** Which part of the kit's gallery the address asks for. Only builds for the journeys have one. */
export const gallerySection =
  process.env.EXPO_PUBLIC_GALLERY === '1' ? new URLSearchParams(globalThis.location?.search).get('gallery') : null;
