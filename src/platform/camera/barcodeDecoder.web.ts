import { BarcodeDetector, prepareZXingModule, purgeZXingModule } from 'barcode-detector';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

// Left alone, the camera library would fetch it from a foreign host.
const overrides = { locateFile: () => reader };
prepareZXingModule({ overrides });

/** For browsers that can't read barcodes themselves. The camera library says nothing when this fails. */
export async function loadDecoder(): Promise<void> {
  if (globalThis.BarcodeDetector !== BarcodeDetector) return;
  try {
    await prepareZXingModule({ overrides, fireImmediately: true });
  } catch (error) {
    // A failure would be kept, and no later scan could read anything.
    purgeZXingModule();
    prepareZXingModule({ overrides });
    throw error;
  }
}
