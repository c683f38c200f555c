/*
 * Collects the name, category, codes and description of a product as the second step of its form.
 * These values live in the shared form's draft: the text fields reach it by field name, while the
 * category picker and the scanner write to it through set. Three local flags decide just what is
 * visible: the folded part, the category sheet and the scanner. The sheet and the scanner are
 * always rendered and take their flag as the visible prop, so opening one means setting its flag.
 */
import Camera from 'lucide-react-native/icons/camera';
import ScanBarcode from 'lucide-react-native/icons/scan-barcode';
import { useState } from 'react';
import { View } from 'react-native';

import { useCategories } from '@/client/products/useCategories';
import { Select } from '@/kit/fields/Select';
import { StepCard } from '@/kit/fields/StepCard';
import { FormText } from '@/kit/form/FormText';
import { PickSheet } from '@/kit/picker/PickSheet';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { Field } from '@/kit/fields/Field';
import { FIELD_HEIGHT } from '@/kit/fields/fieldHeight';
import { Pair } from '@/kit/fields/Pair';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { isLocalBackend } from '@/rules/activeMode';

import { categoryOf } from './categoryOf';
import { Disclosure } from './Disclosure';
import type { StepProps } from './StepProps';

export function IdentityStep({ form }: StepProps) {
  const { draft, set } = form;
  const colors = useThemeColors();
  // The empty default lets the map and categoryOf below run before the categories arrive; the
  // sheet is told about loading and failure separately.
  const { data: categories = [], isLoading, error } = useCategories();
  // Read once on mount: a draft that already has a description starts unfolded, so the text isn't
  // hidden. Later edits don't move the flag, so clearing the field while typing won't fold it
  // away.
  const [open, setOpen] = useState(draft.description !== '');
  const [picking, setPicking] = useState(false);
  const [scanning, setScanning] = useState(false);

  // Replaces the whole barcode, then hides the scanner, so one reading ends the scan. Closing by
  // hand goes through onClose instead and leaves the draft's barcode as it was.
  const scan = (barcode: string) => {
    set({ barcode });
    setScanning(false);
  };

  // The name is trimmed before the atOnce test, so a name of blanks counts as missing. Category
  // labels carry the parent when there is one: Tablets under Medicine reads Medicine › Tablets,
  // while a parentName of null gives Tablets. Picking stores the id alone, and the Select gets its
  // wording back through categoryOf, or an empty string when that finds none.
  return (
    <StepCard n={2} title="Name & identity" sub="How staff find it in search, POS and receipts">
      <FormText
        req
        // A taken name shows while typing; a missing one doesn't.
        atOnce={draft.name.trim() !== ''}
        form={form}
        name="name"
        label="Product name"
        placeholder="e.g. Paracetamol 500mg Tablet"
        hint="Include strength and form — it’s what shows on receipts"
        maxLength={255}
      />
      <Field opt label="Category" hint="Groups products in reports">
        <Select
          placeholder="No category"
          value={categoryOf(draft, categories) ?? ''}
          onPress={() => setPicking(true)}
        />
      </Field>
      <Pair>
        <FormText
          opt
          mono
          scans="replace"
          form={form}
          name="sku"
          label="SKU"
          placeholder={isLocalBackend() ? 'Optional' : 'Auto-generated'}
          autoCapitalize="characters"
          autoCorrect={false}
          maxLength={100}
        />
        <FormText
          opt
          mono
          scans="replace"
          form={form}
          name="barcode"
          label="Barcode"
          placeholder="EAN / UPC"
          keyboardType="number-pad"
          maxLength={100}
        >
          <Tappable
            accessibilityLabel="Scan barcode"
            hitSlop={3}
            onPress={() => setScanning(true)}
            style={{
              width: FIELD_HEIGHT,
              height: FIELD_HEIGHT,
              alignItems: 'center',
              justifyContent: 'center',
              borderRadius: 9,
              backgroundColor: colors['color-brand-soft'],
            }}
          >
            <ScanBarcode size={18} color={colors['color-brand-strong']} />
          </Tappable>
        </FormText>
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
            <FormText
              opt
              multiline
              form={form}
              name="description"
              label="Description"
              placeholder="Generic name, manufacturer, storage notes…"
              style={{ height: 'auto', minHeight: 76 }}
            />
          </View>
        </View>
      </Disclosure>

      <PickSheet
        visible={picking}
        title="Category"
        allowNone="No category"
        loading={isLoading}
        error={error}
        items={categories.map(({ id, name: own, parentName }) => ({
          id,
          label: parentName === null ? own : `${parentName} › ${own}`,
        }))}
        value={draft.categoryId}
        onPick={(categoryId) => set({ categoryId })}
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
