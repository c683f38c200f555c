import { prepareZXingModule } from 'barcode-detector';
import reader from 'zxing-wasm/reader/zxing_reader.wasm';

// For browsers that can't read barcodes themselves. Left alone, the camera library would fetch it from a foreign host.
prepareZXingModule({ overrides: { locateFile: () => reader } });
