import { useState } from 'react';
import { PixelRatio, View } from 'react-native';

import { useBulkDeleteProducts, useMergeProducts } from '@/client/products/useProducts';
import { useOffline } from '@/client/http/useOffline';
import { ActionButton } from '@/kit/controls/ActionButton';
import { PickSheet } from '@/kit/picker/PickSheet';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

/** Names by product id, in the order in which they were chosen. */
export type Selection = ReadonlyMap<string, string>;

const PLACE = 'Inventory · Products';

/** The actions for all selected products, including those on other pages. */
export function SelectionBar({ selected, onDone }: { selected: Selection; onDone: () => void }) {
  const colors = useThemeColors();
  const offline = useOffline();
  const remove = useBulkDeleteProducts();
  const merge = useMergeProducts();
  const { confirm, confirmSheet } = useConfirm();
  const [picking, setPicking] = useState(false);
  const ids = [...selected.keys()];

  const askToDelete = () =>
    confirm({
      title: `Delete ${counted(ids.length, 'Product')}`,
      subtitle: PLACE,
      message:
        'This cannot be undone and may affect existing orders. ' +
        'Products with history are archived; ones with stock or open orders are skipped.',
      confirmLabel: 'Delete',
      onConfirm: () => remove.mutate(ids, { onSuccess: onDone }),
    });
  const askToMerge = (targetId: string) => {
    const sourceIds = ids.filter((id) => id !== targetId);
    confirm({
      title: 'Merge Products',
      subtitle: PLACE,
      message:
        `${counted(sourceIds.length, 'product')} will be merged into “${selected.get(targetId)}” and removed. ` +
        'This cannot be undone.',
      confirmLabel: 'Merge',
      onConfirm: () => merge.mutate({ targetId, sourceIds }, { onSuccess: onDone }),
    });
  };

  const busy = offline || remove.isPending || merge.isPending;
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 8,
        paddingVertical: 8,
        paddingHorizontal: 14,
        backgroundColor: colors['color-brand-soft'],
      }}
    >
      <Text
        size={13}
        weight="bold"
        color="color-brand-strong"
        style={{ flex: 1, minWidth: 80 * PixelRatio.getFontScale() }}
      >
        {`${ids.length} selected`}
      </Text>
      <ActionButton label="Cancel" onPress={onDone} />
      {ids.length > 1 && <ActionButton label="Merge" disabled={busy} onPress={() => setPicking(true)} />}
      <ActionButton variant="danger" label="Delete" disabled={busy} onPress={askToDelete} />
      <PickSheet
        visible={picking}
        title="Merge into which product?"
        searchable={false}
        items={[...selected].map(([id, label]) => ({ id, label }))}
        value=""
        onPick={askToMerge}
        onClose={() => setPicking(false)}
      />
      {confirmSheet}
    </View>
  );
}
