import Route from 'lucide-react-native/icons/route';

import { distributionChannel, type DistRecord } from '@/client/inventory/distribution';
import type { ListingRowProps } from '@/kit/listing/ListingRow';
import { fmt } from '@/rules/fmt';

/** A lot's goods that went out or came back. Among the records of a single customer, the name is left out. */
export function distributionRow(record: DistRecord, withRecipient = true): Omit<ListingRowProps, 'id'> {
  const { product, variant, lot, expiry, recipient, channel, reference, qty, unit, at, recalled } = record;
  const facts = [
    lot && `Lot ${lot}`,
    expiry && `Exp ${fmt.dateShort(expiry)}`,
    withRecipient && recipient,
    distributionChannel(channel),
  ];
  return {
    icon: Route,
    tone: recalled ? 'danger' : 'info',
    title: [product, variant].filter(Boolean).join(' · '),
    meta: facts.filter(Boolean).join(' · '),
    extra: recalled ? 'Recalled lot' : (reference ?? ''),
    extraTone: recalled ? 'danger' : 'muted',
    value: [fmt.qty(qty), unit].filter(Boolean).join(' '),
    pill: recalled ? 'RECALLED' : fmt.dateShort(at),
    pillTone: recalled ? 'danger' : 'muted',
  };
}
