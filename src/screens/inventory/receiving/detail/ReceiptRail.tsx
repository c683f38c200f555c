import { View, type DimensionValue } from 'react-native';

import type { ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { RailCard } from '@/kit/detail/RailCard';
import { TimelineEvent } from '@/kit/detail/TimelineEvent';
import { TotalRow } from '@/kit/detail/TotalRow';
import { fmt, peso } from '@/rules/fmt';

import { unitsToStock } from '@/screens/inventory/receiving/receiptRules';
import { byWhom, receiptTotal } from '@/screens/inventory/receiving/receiptTexts';

export function ReceiptRail({ receipt, width }: { receipt: ReceiptDetail; width: DimensionValue }) {
  const { status, lines, createdBy, createdAt, confirmedBy, confirmedAt } = receipt;
  const repriced = lines.filter(({ price }) => price !== null).length;
  return (
    <View style={{ gap: 12, width }}>
      <RailCard title="Totals">
        <TotalRow l="Lines" v={fmt.count(lines.length)} />
        <TotalRow l="Units to stock" v={fmt.qty(unitsToStock(receipt))} />
        {repriced > 0 && <TotalRow l="Price updates" v={fmt.count(repriced)} tone="color-info" />}
        <TotalRow big l="Total" v={peso(receiptTotal(receipt))} tone="color-success" />
      </RailCard>
      <RailCard title="Timeline">
        <View style={{ gap: 14, padding: 14 }}>
          <TimelineEvent title="Created" text={byWhom(createdBy, createdAt)} dot="color-brand" />
          {status === 'draft' && <TimelineEvent title="Confirmation" text="Awaiting confirmation" />}
          {status !== 'draft' && status !== 'cancelled' && (
            <TimelineEvent
              title="Confirmed — stock updated"
              text={byWhom(confirmedBy, confirmedAt)}
              dot="color-success"
            />
          )}
        </View>
      </RailCard>
    </View>
  );
}
