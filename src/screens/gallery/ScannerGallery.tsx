import { useState } from 'react';

import { Button } from '@/kit/controls/Button';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { Text } from '@/kit/Text';

import { Exhibit, Shelf } from './Shelf';

export function ScannerGallery() {
  const [mode, setMode] = useState<'single' | 'continuous'>('single');
  const [open, setOpen] = useState(false);
  const [codes, setCodes] = useState<string[]>([]);

  const start = (next: typeof mode) => {
    setCodes([]);
    setMode(next);
    setOpen(true);
  };
  const scan = (code: string) => {
    setCodes((earlier) => [...earlier, code]);
    if (mode === 'single') setOpen(false);
  };
  return (
    <Shelf>
      <Exhibit title="BarcodeScanner">
        <Button label="Scan one code" onPress={() => start('single')} />
        <Button variant="secondary" label="Scan several codes" onPress={() => start('continuous')} />
        <Text color="color-text-muted">{codes.length > 0 ? `Scanned: ${codes.join(', ')}` : 'Nothing scanned'}</Text>
      </Exhibit>
      <BarcodeScanner
        visible={open}
        mode={mode}
        title={mode === 'single' ? 'Scan product barcode' : 'Scan to add'}
        feedback={codes.length > 0 ? { text: `Code ${codes.length}: ${codes.at(-1)}`, tone: 'ok' } : null}
        onScan={scan}
        onClose={() => setOpen(false)}
      />
    </Shelf>
  );
}
