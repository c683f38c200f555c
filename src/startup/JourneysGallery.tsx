import { QueryClientProvider } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { LayerHost } from '@/kit/sheets/LayerHost';
import { GalleryScreen } from '@/screens/gallery/GalleryScreen';

/** The gallery needs no mode, no shop and no user. */
export function JourneysGallery({ section }: { section: string }) {
  return (
    <QueryClientProvider client={queryClient}>
      <LayerHost>
        <GalleryScreen section={section} />
      </LayerHost>
    </QueryClientProvider>
  );
}
