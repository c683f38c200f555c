import Camera from 'lucide-react-native/icons/camera';
import ScanBarcode from 'lucide-react-native/icons/scan-barcode';
import { useState, type Ref } from 'react';
import { View, type TextInput } from 'react-native';

import { useCategories } from '@/client/products/useCategories';
import { Input } from '@/kit/fields/Input';
import { Select } from '@/kit/fields/Select';
import { StepCard } from '@/kit/fields/StepCard';
import { PickSheet } from '@/kit/picker/PickSheet';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { isLocalBackend } from '@/rules/activeMode';

import { Disclosure } from './Disclosure';
import type { StepProps } from './StepProps';

interface IdentityStepProps extends StepProps {
  nameField: Ref<TextInput>;
  nameTaken: boolean;
  /** What the last save was refused for, by field. */
  refused: Readonly<Record<string, string | undefined>>;
}

export function IdentityStep({ draft, change, tried, nameField, nameTaken, refused }: IdentityStepProps) {
  const colors = useThemeColors();
  const categories = useCategories().data ?? [];
  const [open, setOpen] = useState(draft.description !== '');
  const [picking, setPicking] = useState(false);
  const [scanning, setScanning] = useState(false);

  const name = draft.name.trim();
  const missing = tried && name === '' ? 'Give the product a name so staff can find it' : null;
  const taken = nameTaken ? `“${name}” already exists — names must be unique.` : null;
  const nameError = refused.name ?? taken ?? missing;
  const scan = (barcode: string) => {
    change({ barcode });
    setScanning(false);
  };

  return (
    <StepCard n={2} title="Name & identity" sub="How staff find it in search, POS and receipts">
      <Field req label="Product name" hint="Include strength and form — it’s what shows on receipts" error={nameError}>
        <Input
          ref={nameField}
          placeholder="e.g. Paracetamol 500mg Tablet"
          maxLength={255}
          bad={nameError !== null}
          value={draft.name}
          onChangeText={(text) => change({ name: text })}
        />
      </Field>
      <Field opt label="Category" hint="Groups products in reports">
        <Select
          placeholder="No category"
          value={categories.find(({ id }) => id === draft.categoryId)?.name ?? ''}
          onPress={() => setPicking(true)}
        />
      </Field>
      <Pair>
        <Field opt label="SKU" error={refused.sku}>
          <Input
            mono
            placeholder={isLocalBackend() ? 'Optional' : 'Auto-generated'}
            autoCapitalize="characters"
            autoCorrect={false}
            maxLength={100}
            bad={refused.sku !== undefined}
            value={draft.sku}
            onChangeText={(sku) => change({ sku })}
          />
        </Field>
        <Field opt label="Barcode" error={refused.barcode}>
          <View style={{ flexDirection: 'row', gap: 8 }}>
            <Input
              mono
              placeholder="EAN / UPC"
              keyboardType="number-pad"
              maxLength={100}
              bad={refused.barcode !== undefined}
              value={draft.barcode}
              onChangeText={(barcode) => change({ barcode })}
              style={{ flex: 1, minWidth: 0 }}
            />
            <Tappable
              accessibilityLabel="Scan barcode"
              hitSlop={3}
              onPress={() => setScanning(true)}
              style={{
                width: 38,
                height: 38,
                alignItems: 'center',
                justifyContent: 'center',
                borderRadius: 9,
                backgroundColor: colors['color-brand-soft'],
              }}
            >
              <ScanBarcode size={18} color={colors['color-brand-strong']} />
            </Tappable>
          </View>
        </Field>
      </Pair>
      <Disclosure
        label={open ? 'Hide photo & description' : 'Add photo & description'}
        open={open}
        onPress={() => setOpen(!open)}
      >
        <View style={{ flexDirection: 'row', alignItems: 'flex-start', gap: 12 }}>
          <View
            style={{
              width: 76,
              height: 76,
              alignItems: 'center',
              justifyContent: 'center',
              gap: 4,
              borderRadius: 10,
              backgroundColor: colors['color-surface-muted'],
            }}
          >
            <Camera size={18} color={colors['color-text-subtle']} />
            <Text size={10} color="color-text-subtle">
              Photo soon
            </Text>
          </View>
          <View style={{ flex: 1 }}>
            <Field opt label="Description">
              <Input
                multiline
                placeholder="Generic name, manufacturer, storage notes…"
                value={draft.description}
                onChangeText={(description) => change({ description })}
                style={{ height: 'auto', minHeight: 76 }}
              />
            </Field>
          </View>
        </View>
      </Disclosure>

      <PickSheet
        visible={picking}
        title="Category"
        allowNone="No category"
        items={categories.map(({ id, name: own, parentName }) => ({
          id,
          label: parentName === null ? own : `${parentName} › ${own}`,
        }))}
        value={draft.categoryId}
        onPick={(categoryId) => change({ categoryId })}
        onClose={() => setPicking(false)}
      />
      <BarcodeScanner
        visible={scanning}
        mode="single"
        title="Scan product barcode"
        hint="Point at the barcode to attach it"
        onScan={scan}
        onClose={() => setScanning(false)}
      />
    </StepCard>
  );
}
