import ScanBarcode from 'lucide-react-native/icons/scan-barcode';
import { useDeferredValue, useState } from 'react';
import { FlatList, View } from 'react-native';

import { SearchField } from '@/kit/picker/SearchField';
import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';

import type { OrderEntryLine, OrderLevels } from './orderLine';
import { ProductRowButton } from './ProductRowButton';
import { productRows } from './productRows';

const SHOWN = 60;

export interface ProductPickerProps {
  products: readonly PosCatalogProduct[];
  lines: readonly OrderEntryLine[];
  levels: OrderLevels;
  onPick: (product: PosCatalogProduct) => void;
  /** Takes what a scanner typed into the search. Tells whether there is such a product. */
  onSubmit: (code: string) => boolean;
  /** Opens the camera. */
  onScan: () => void;
}

interface ProductSheetProps extends ProductPickerProps {
  visible: boolean;
  levelName: string;
  onClose: () => void;
}

/** Finds the next item on a narrow screen. */
export function ProductSheet({ visible, levelName, onClose, ...picker }: ProductSheetProps) {
  return (
    <FormSheet visible={visible} onClose={onClose} maxHeight="86%">
      <SheetHeader title="Add item" subtitle={`${levelName} prices · in-stock items only`} onClose={onClose} />
      <Products {...picker} />
    </FormSheet>
  );
}

function Products({ products, lines, levels, onPick, onSubmit, onScan }: ProductPickerProps) {
  const [search, setSearch] = useState('');
  // The field shows each key at once; the rows follow when there is time.
  const rows = productRows(products, useDeferredValue(search), lines, levels, SHOWN);
  return (
    <>
      <SearchField
        autoFocus
        value={search}
        onChangeText={setSearch}
        onSubmitEditing={({ nativeEvent }) => onSubmit(nativeEvent.text)}
        blurOnSubmit={false}
        autoCapitalize="none"
        placeholder="Name, SKU or barcode"
        accessibilityLabel="Search products"
        style={{ marginBottom: 8 }}
      >
        <ScanButton onPress={onScan} />
      </SearchField>
      <View style={{ flexShrink: 1, flexGrow: 1, flexBasis: 560 }}>
        <FlatList
          data={rows}
          keyExtractor={({ p }) => p.id}
          renderItem={({ item }) => <ProductRowButton row={item} onPick={onPick} />}
          initialNumToRender={10}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={
            <Text color="color-text-muted" style={{ paddingVertical: 24, textAlign: 'center' }}>
              {noProducts(products)}
            </Text>
          }
        />
      </View>
    </>
  );
}

export function noProducts(products: readonly PosCatalogProduct[]): string {
  return products.length > 0 ? 'No matching products.' : 'Catalog is still loading — open the register once to sync.';
}

const SCAN_REACH = { top: 12, bottom: 12, left: 4, right: 18 };

export function ScanButton({ onPress }: { onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Tappable accessibilityLabel="Scan barcode" hitSlop={SCAN_REACH} onPress={onPress}>
      <ScanBarcode size={20} color={colors['color-text']} />
    </Tappable>
  );
}
