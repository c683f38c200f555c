import { CameraView, type BarcodeType } from 'expo-camera';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';

import { loadDecoder } from './barcodeDecoder';
import { watchCameraStart } from './cameraStart';

const READ: { barcodeTypes: BarcodeType[] } = {
  barcodeTypes: ['ean13', 'ean8', 'upc_a', 'upc_e', 'code128', 'code39', 'code93', 'itf14', 'codabar', 'qr'],
};

interface BarcodeCameraProps {
  torch: boolean;
  /** Called once there is a picture. While another app has the camera, nothing is called at all. */
  onReady: () => void;
  /** Called again and again while a code is in the picture. */
  onRead: (text: string) => void;
  onFailure: (problem: string) => void;
}

/** The picture of the back camera, filling its container. */
export function BarcodeCamera({ torch, onReady, onRead, onFailure }: BarcodeCameraProps) {
  // In a browser the camera keeps calling the function of its first render.
  const latest = useRef({ onRead, onFailure });
  useLayoutEffect(() => {
    latest.current = { onRead, onFailure };
  }, [onRead, onFailure]);
  useLayoutEffect(watchCameraStart, []);
  useEffect(() => {
    loadDecoder().catch(() => latest.current.onFailure('The barcode reader could not be loaded.'));
  }, []);
  return (
    <CameraView
      facing="back"
      enableTorch={torch}
      barcodeScannerSettings={READ}
      onCameraReady={onReady}
      onBarcodeScanned={({ data }) => latest.current.onRead(data)}
      onMountError={() => onFailure('The camera could not be started.')}
      style={StyleSheet.absoluteFill}
    />
  );
}
