import { Layer } from '@/kit/sheets/Layer';

import { ScannerView, type ScannerViewProps } from './ScannerView';

/**
 * The camera over the whole window. It reports each code and never closes itself. It always opens with the light off
 * and no code remembered.
 */
export function BarcodeScanner({ visible, ...view }: ScannerViewProps & { visible: boolean }) {
  return (
    <Layer visible={visible} onClose={view.onClose}>
      <ScannerView {...view} />
    </Layer>
  );
}
