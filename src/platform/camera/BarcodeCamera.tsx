import { CameraView, type BarcodeScanningResult, type BarcodeType } from 'expo-camera';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';

import { loadDecoder } from './barcodeDecoder';
import { findsCamera, watchCameraStart } from './cameraStart';

const NO_START = 'The camera could not be started.';
const READ: { barcodeTypes: BarcodeType[] } = {
  barcodeTypes: ['ean13', 'ean8', 'upc_a', 'upc_e', 'code128', 'code39', 'code93', 'itf14', 'codabar', 'qr'],
};

interface BarcodeCameraProps {
  torch: boolean;
  /** Called once there is a picture. While another app has the camera, nothing is called at all. */
  onReady: () => void;
  /** Called again and again while a code is in the picture. A busy phone is late to tell when that was. */
  onRead: (text: string, at: number) => void;
  onFailure: (problem: string) => void;
}

/** The picture of the back camera, filling its container. */
export function BarcodeCamera({ torch, onReady, onRead, onFailure }: BarcodeCameraProps) {
  const [found, setFound] = useState(false);
  // In a browser the camera keeps calling the function of its first render.
  const latest = useRef({ onRead, onFailure });
  useLayoutEffect(() => {
    latest.current = { onRead, onFailure };
  }, [onRead, onFailure]);
  const tell = ({ data, timestamp }: BarcodeScanningResult & { timestamp?: number }) =>
    latest.current.onRead(data, timestamp ?? performance.now());
  useLayoutEffect(watchCameraStart, []);
  useEffect(() => {
    loadDecoder().catch(() => latest.current.onFailure('The barcode reader could not be loaded.'));
    const start = async () => {
      if (await findsCamera()) setFound(true);
      else latest.current.onFailure(NO_START);
    };
    start().catch(() => latest.current.onFailure(NO_START));
  }, []);
  if (!found) return null;
  return (
    <CameraView
      facing="back"
      enableTorch={torch}
      barcodeScannerSettings={READ}
      onCameraReady={onReady}
      onBarcodeScanned={tell}
      onMountError={() => onFailure(NO_START)}
      style={StyleSheet.absoluteFill}
    />
  );
}
