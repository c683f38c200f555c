import Star from 'lucide-react-native/icons/star';
import { useState } from 'react';

import type { CustomerAccount } from '@/client/customers/customers';
import type { LoyaltyEntry, LoyaltySummary } from '@/client/customers/loyalty';
import { NO_REASON, type ReasonDraft } from '@/client/customers/ReasonDraft';
import { useAdjustLoyalty, useLoyalty, useLoyaltyTx } from '@/client/customers/useLoyalty';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Loaded } from '@/kit/detail/Loaded';
import { titleCase } from '@/kit/detail/wording';
import { ListCard } from '@/kit/listing/ListCard';
import { onlyPage, shownAs } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { fmt, peso } from '@/rules/fmt';

import { earnText } from './earnText';
import { ReasonForm } from './ReasonForm';
import { TabHead } from './TabHead';

/** The customer's points, and how they came and went. */
export function LoyaltyTab({ customer: { id, name } }: { customer: CustomerAccount }) {
  const mayAdjust = useTerminalAuth(({ user }) => userHasPermission(user, 'loyalty.adjust'));
  const movements = useLoyaltyTx(id);
  const adjust = useAdjustLoyalty(id);
  const list = useListState();
  const [adjusting, setAdjusting] = useState<ReasonDraft | null>(null);
  return (
    <Loaded q={useLoyalty(id)}>
      {(summary) => (
        <>
          <ListCard
            head={<Summary summary={summary} onAdjust={mayAdjust ? () => setAdjusting(NO_REASON) : undefined} />}
            list={list}
            query={shownAs(movements, (entries) => onlyPage(entries))}
            row={movementRow}
            cols={[1, 1.4, 2]}
            empty={{ title: 'No loyalty transactions', subtitle: 'Points earned and redeemed will appear here.' }}
          />
          <RecordSheet start={adjusting} onChange={setAdjusting}>
            {(start, close) => (
              <ReasonForm
                start={start}
                title="Manual adjustment"
                about={`${name} · ${fmt.qty(summary.balance)} pts`}
                amount={{ label: 'Points', hint: 'Positive adds points; negative deducts them.', kind: 'whole' }}
                confirmLabel="Adjust points"
                write={adjust}
                onClose={close}
              />
            )}
          </RecordSheet>
        </>
      )}
    </Loaded>
  );
}

function Summary({ summary, onAdjust }: { summary: LoyaltySummary; onAdjust: (() => void) | undefined }) {
  const { balance, peso: worth, earned, redeemed, minRedeem, canRedeem, earnRate } = summary;
  return (
    <TabHead
      figures={[
        { label: 'Balance', value: `${fmt.qty(balance)} pts`, sub: peso(worth), fg: 'warn', large: true },
        { label: 'Earned', value: fmt.qty(earned), fg: 'ok' },
        { label: 'Redeemed', value: fmt.qty(redeemed) },
        {
          label: `Min. ${fmt.qty(minRedeem)} pts`,
          value: canRedeem ? 'Redeemable' : 'Below minimum',
          fg: canRedeem ? 'ok' : 'muted',
        },
      ]}
      note={earnRate > 0 ? `${earnText(earnRate)} · redeem from ${fmt.qty(minRedeem)} pts` : ''}
      action={onAdjust && { label: '+ Manual adjustment', onPress: onAdjust }}
    />
  );
}

function movementRow({ type, at, by, description, points, balance }: LoyaltyEntry) {
  return {
    icon: Star,
    tone: points < 0 ? 'danger' : 'success',
    title: titleCase(type),
    meta: [fmt.dateShort(at), by].filter(Boolean).join(' · '),
    extra: description ?? '',
    value: points > 0 ? `+${points}` : String(points),
    pill: `bal ${fmt.qty(balance)}`,
    pillTone: 'muted',
  } as const;
}
