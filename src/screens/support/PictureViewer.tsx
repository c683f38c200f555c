import { Image } from 'react-native';

import { Layer } from '@/kit/sheets/Layer';
import { Tappable } from '@/kit/Tappable';

/** A picture over the whole window. A tap anywhere closes it. */
export function PictureViewer({ address, onClose }: { address: string | null; onClose: () => void }) {
  return (
    <Layer visible={address !== null} onClose={onClose} enter="fade" backdrop="rgba(0,0,0,0.94)">
      <Tappable accessibilityLabel="Close image" feedback="none" onPress={onClose} style={{ flex: 1 }}>
        {address !== null && <Image source={{ uri: address }} resizeMode="contain" style={{ flex: 1 }} />}
      </Tappable>
    </Layer>
  );
}
