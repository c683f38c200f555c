import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';

import { FormSheet } from './FormSheet';
import { SheetHeader } from './SheetHeader';

interface PrintSheetProps extends PropsWithChildren {
  visible: boolean;
  title: string;
  /** Whose document it is, or which one. */
  subtitle: string;
  /** What the buttons call the document. */
  noun: string;
  busy: boolean;
  onPrint: () => void;
  onShare: () => void;
  onClose: () => void;
}

/** Prints or shares a document. The children are choices to make first. */
export function PrintSheet(props: PrintSheetProps) {
  const { visible, title, subtitle, noun, busy, onPrint, onShare, onClose, children } = props;
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader title={title} subtitle={subtitle} onClose={onClose} />
      <View style={{ gap: 10 }}>
        {children}
        <Button full variant="outline" label={`Print ${noun}`} loading={busy} onPress={onPrint} />
        <Button full variant="outline" label={`Share ${noun} PDF`} disabled={busy} onPress={onShare} />
      </View>
    </FormSheet>
  );
}
