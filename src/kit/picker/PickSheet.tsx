import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { useWindowSize } from '@/platform/useWindowSize';

import { PickList, type PickListProps } from './PickList';

export type PickSheetProps = PickListProps & { visible: boolean; title: string };

/** The picker of every form and filter. It opens without a search and with nothing ticked. */
export function PickSheet({ visible, title, ...list }: PickSheetProps) {
  const { height } = useWindowSize();
  const close = () => {
    list.onSearch?.('');
    list.onClose();
  };
  return (
    <FormSheet visible={visible} onClose={close} maxHeight={0.8 * height}>
      <SheetHeader title={title} onClose={close} />
      <PickList {...list} onClose={close} />
    </FormSheet>
  );
}
