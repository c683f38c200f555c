import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';

import { FormSheet } from './FormSheet';
import { SheetHeader } from './SheetHeader';

interface PrintSheetProps {
  visible: boolean;
  title: string;
  /** Whose document it is, or which. */
  subtitle: string;
  /** What the buttons call it. */
  noun: string;
  busy: boolean;
  onPrint: () => void;
  onShare: () => void;
  onClose: () => void;
}

/** Prints a document, or shares it. */
export function PrintSheet({ visible, title, subtitle, noun, busy, onPrint, onShare, onClose }: PrintSheetProps) {
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader title={title} subtitle={subtitle} onClose={onClose} />
      <View style={{ gap: 10 }}>
        <Button full variant="outline" label={`Print ${noun}`} loading={busy} onPress={onPrint} />
        <Button full variant="outline" label={`Share ${noun} PDF`} disabled={busy} onPress={onShare} />
      </View>
    </FormSheet>
  );
}
