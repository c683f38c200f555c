import { CameraView, type BarcodeType } from 'expo-camera';
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';

import './barcodeDecoder';
import { watchCameraStart } from './cameraStart';

const READ: { barcodeTypes: BarcodeType[] } = {
  barcodeTypes: ['ean13', 'ean8', 'upc_a', 'upc_e', 'code128', 'code39', 'code93', 'itf14', 'codabar', 'qr'],
};

interface BarcodeCameraProps {
  torch: boolean;
  /** Called again and again while a code is in the picture. */
  onRead: (text: string) => void;
  onFailure: () => void;
}

/** The picture of the back camera, filling its container. */
export function BarcodeCamera({ torch, onRead, onFailure }: BarcodeCameraProps) {
  // In a browser the camera keeps calling the function of its first render.
  const latest = useRef(onRead);
  useLayoutEffect(() => {
    latest.current = onRead;
  }, [onRead]);
  useLayoutEffect(watchCameraStart, []);
  return (
    <CameraView
      facing="back"
      enableTorch={torch}
      barcodeScannerSettings={READ}
      onBarcodeScanned={({ data }) => latest.current(data)}
      onMountError={onFailure}
      style={StyleSheet.absoluteFill}
    />
  );
}
