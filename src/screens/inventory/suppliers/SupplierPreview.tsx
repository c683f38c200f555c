import { View } from 'react-native';

import type { SupplierDraft } from '@/client/inventory/suppliers';
import { Card } from '@/kit/Card';
import { Figure } from '@/kit/Figure';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Pill } from '@/kit/display/Pill';
import { Text } from '@/kit/Text';

/** How the supplier will look in lists. */
export function SupplierPreview({ draft }: { draft: SupplierDraft }) {
  const name = draft.name.trim();
  return (
    <>
      <Card style={{ gap: 12, padding: 14 }}>
        <Text size={10} weight="bold" color="color-text-muted" style={{ letterSpacing: 1 }}>
          PREVIEW
        </Text>
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
          <InitialsBadge name={name.charAt(0) || 'S'} size={40} radius={11} />
          <View style={{ flex: 1, gap: 4 }}>
            <Text weight="bold" color={name === '' ? 'color-text-muted' : 'color-text'} numberOfLines={2}>
              {name || 'Supplier name'}
            </Text>
            <Pill label={draft.isActive ? 'Active' : 'Inactive'} tone={draft.isActive ? 'success' : 'muted'} />
          </View>
        </View>
        <View style={{ gap: 7 }}>
          <Fact l="Contact" v={draft.contactPerson} />
          <Fact l="Phone" v={draft.phone} />
          <Fact l="Email" v={draft.email} />
          <Fact mono l="TIN" v={draft.tin} />
        </View>
      </Card>
      <Text size={11.5} color="color-text-muted">
        Only the name is required. Products and receipts can link to this supplier right after saving.
      </Text>
    </>
  );
}

function Fact({ l, v, mono = false }: { l: string; v: string; mono?: boolean }) {
  const Value = mono ? Figure : Text;
  return (
    <View style={{ flexDirection: 'row', justifyContent: 'space-between', gap: 12 }}>
      <Text size={12} color="color-text-muted">
        {l}
      </Text>
      <Value size={12} weight="medium" numberOfLines={1} style={{ flexShrink: 1 }}>
        {v.trim() || '—'}
      </Value>
    </View>
  );
}
