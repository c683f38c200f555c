/*
 * Draws a live preview of a product from the unsaved draft: name, codes, facts as pills, and
 * prices per unit and per pack. Nothing is stored here; figuresOf and vatIn turn the draft into
 * figures and wording on each render. Missing values show as fallback wording or a dash, or are
 * left out.
 */
import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import type { ProductDraft } from '@/client/products/products';
import { chargesVat } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { RailCard } from '@/kit/detail/RailCard';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Pill } from '@/kit/display/Pill';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { isLocalBackend } from '@/rules/activeMode';
import { peso } from '@/rules/fmt';
import { PRODUCT_TYPES } from '@/rules/productTypes';

import { figuresOf } from './productChecks';
import { vatIn } from './vatChoices';

export function ProductPreview({ draft, category }: { draft: ProductDraft; category: string | undefined }) {
  const colors = useThemeColors();
  const withVat = useTerminalAuth(({ user }) => chargesVat(user));
  const { unit, pack, price, stocked } = figuresOf(draft);
  const name = draft.name.trim();
  // A blank SKU is replaced by wording that depends on the backend, while a blank barcode is
  // dropped by filter(Boolean) below, which avoids a stray separator. SKU A1 with no barcode reads
  // A1, and with barcode 480 it reads A1 · 480.
  const codes = [draft.sku.trim() || (isLocalBackend() ? 'No SKU' : 'SKU auto-generated'), draft.barcode.trim()];
  // Facts that don't apply come out undefined or false and are skipped when mapped. Batch tracking
  // is left unmentioned unless the product is stocked and trackable, even if trackBatches is still
  // set. Labels double as keys, so they must differ.
  const facts = [
    PRODUCT_TYPES.find(({ value }) => value === draft.type)?.label,
    category,
    vatIn(draft.taxClass, withVat)?.label,
    stocked && draft.isTrackable && (draft.trackBatches ? 'Lot & expiry tracked' : 'Stock tracked'),
    !draft.isActive && 'Hidden from sales',
  ];
  // The && keeps a null price null, so the pack row shows a dash too; a bare multiplication would
  // turn null into 0. A price of 12.50 in a pack of 10 shows 125.
  return (
    <RailCard title="Preview · how staff see it">
      <View style={{ gap: 12, padding: 14 }}>
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
          <InitialsBadge name={name} size={44} radius={12} />
          <View style={{ flex: 1 }}>
            <Text weight="bold" color={name === '' ? 'color-text-subtle' : 'color-text'} numberOfLines={3}>
              {name || 'Product name'}
            </Text>
            <Figure size={11} color="color-text-muted" style={{ flexShrink: 1 }}>
              {codes.filter(Boolean).join(' · ')}
            </Figure>
          </View>
        </View>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 6 }}>
          {facts.map((fact) => fact && <Pill key={fact} tone="muted" label={fact} />)}
        </View>
        <View style={{ gap: 4, padding: 10, borderRadius: 10, backgroundColor: colors['color-surface-muted'] }}>
          <PriceRow label={`Per ${unit}`} price={price} />
          {pack && <PriceRow label={`Per ${pack.name} of ${pack.size}`} price={price && price * pack.size} />}
        </View>
      </View>
    </RailCard>
  );
}

/**
 * A null price prints a dash, while 0 is printed as an amount.
 */
function PriceRow({ label, price }: { label: string; price: number | null }) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}>
      <Text size={12} color="color-text-muted" style={{ flexShrink: 1 }}>
        {label}
      </Text>
      <Figure size={13} weight="bold">
        {price === null ? '—' : peso(price)}
      </Figure>
    </View>
  );
}
