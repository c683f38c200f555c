import { useRouter } from 'expo-router';
import ScanBarcode from 'lucide-react-native/icons/scan-barcode';
import { useRef, useState, type RefObject } from 'react';
import { View } from 'react-native';

import { lookupCode } from '@/client/inventory/receivable';
import type { ProductModel } from '@/client/products/products';
import { useSyncStatus } from '@/client/register/useSyncStatus';
import type { FormScroller } from '@/kit/form/FormPage';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { SearchField } from '@/kit/picker/SearchField';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import type { ScanFeedback } from '@/kit/scanner/ScannerView';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { addScanned } from './addScanned';
import { FoundProducts } from './FoundProducts';

const SCAN_REACH = { top: 12, bottom: 12, left: 4, right: 18 };

interface AddItemProps {
  onAdd: (product: ProductModel) => void;
  /** The form around it. */
  scroller: RefObject<FormScroller | null>;
}

/** Finds the next product of a delivery by its name or code, or by the camera. */
export function AddItem({ onAdd, scroller }: AddItemProps) {
  const colors = useThemeColors();
  const router = useRouter();
  const online = useSyncStatus((status) => status.online);
  const { q, setQ, search, clear } = useDebouncedSearch();
  const [scanning, setScanning] = useState(false);
  const [feedback, setFeedback] = useState<ScanFeedback | null>(null);
  const box = useRef<View>(null);
  const lookingUp = useRef('');

  const add = (product: ProductModel) => {
    clear();
    onAdd(product);
  };
  const enter = async () => {
    // A second press of the key asks the same again.
    if (lookingUp.current === q) return;
    lookingUp.current = q;
    const product = await lookupCode(q).catch(() => null);
    lookingUp.current = '';
    if (product) add(product);
  };
  const openScanner = () => {
    setFeedback(null);
    setScanning(true);
  };
  /** At the top of the form, what is found has room above the keyboard. */
  const bringUp = () => {
    if (box.current) scroller.current?.bringUp(box.current);
  };

  return (
    <View style={{ gap: 12 }}>
      <View ref={box} style={{ gap: 8 }}>
        <SearchField
          value={q}
          onChangeText={setQ}
          onClear={clear}
          onFocus={bringUp}
          onSubmitEditing={() => void enter()}
          blurOnSubmit={false}
          autoCapitalize="none"
          placeholder="Add item — name, SKU or barcode"
          accessibilityLabel="Search products to add"
        >
          <Tappable accessibilityLabel="Scan barcode" hitSlop={SCAN_REACH} onPress={openScanner}>
            <ScanBarcode size={20} color={colors['color-text']} />
          </Tappable>
        </SearchField>
        {q.trim() !== '' && (
          <FoundProducts online={online} search={search} typing={q.trim() !== search} onPick={add} onLayout={bringUp} />
        )}
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 }}>
        <Text size={12} color="color-text-muted">
          Cost and unit fill in from the product.
        </Text>
        <Tappable
          accessibilityRole="link"
          hitSlop={14}
          onPress={() => router.push({ pathname: '/online/products/form', params: { from: 'receipt' } })}
        >
          <Text size={12} weight="bold" color="color-brand-strong">
            New Product
          </Text>
        </Tappable>
      </View>
      <BarcodeScanner
        visible={scanning}
        mode="continuous"
        title="Scan to add"
        hint="Point at a product barcode"
        feedback={feedback}
        onScan={(code) => void addScanned(code, onAdd).then(setFeedback)}
        onClose={() => setScanning(false)}
      />
    </View>
  );
}
