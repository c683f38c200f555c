import Tag from 'lucide-react-native/icons/tag';
import { useState } from 'react';

import { discountDraft, NEW_DISCOUNT, type DiscountDraft, type DiscountTypeRow } from '@/client/admin/discountTypes';
import { useDeleteDiscountType, useDiscountTypeRows, useToggleDiscountType } from '@/client/admin/useReferenceData';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerBadge } from '@/kit/drawer/DrawerModel';
import { activeBadge, activeRow } from '@/kit/records/activeState';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { switchableActions } from '@/screens/admin/switchableActions';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { modulesText, termsText } from './discountWords';
import { TypeForm } from './TypeForm';

const PLACE = 'Administration · Discount Types';
const SYSTEM: DrawerBadge = { label: 'System', tone: 'blue' };

/** The discounts that the shop offers, and to whom. */
export function OnlineDiscountTypesScreen() {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'settings.manage'));
  const discounts = useDiscountTypeRows();
  const toggle = useToggleDiscountType();
  const remove = useDeleteDiscountType();
  const [opened, setOpened] = useState<DiscountDraft | null>(null);

  const actionsOf = (discount: DiscountTypeRow) =>
    switchableActions(discount, {
      question: {
        title: 'Delete Discount Type',
        message: `Delete “${discount.name}”? Past sales that used it keep their discount.`,
      },
      remove: remove.mutate,
      toggle: toggle.mutate,
      edit: () => setOpened(discountDraft(discount)),
    });

  return (
    <OnlineScreen title="Discount Types">
      <RecordList
        desc="Statutory and promotional discounts"
        place={PLACE}
        add={{ label: 'Add type', needs: 'settings.manage', onPress: () => setOpened(NEW_DISCOUNT) }}
        query={discounts}
        search={{ placeholder: 'Search discount types', textOf: ({ name, code }) => `${name} ${code}` }}
        empty={{ title: 'No discount types yet', subtitle: 'Add discounts like Senior Citizen or Promo.' }}
        cols={[1.6, 1.6, 0]}
        row={(discount) => ({
          icon: Tag,
          title: discount.name,
          meta: termsText(discount),
          value: discount.valueDisplay,
          ...activeRow(discount.isActive, 'warning'),
          ...(discount.isSystem && { pill: 'System', pillTone: 'info' }),
        })}
        detail={(discount) => ({
          title: discount.name,
          badges: [...(discount.isSystem ? [SYSTEM] : []), activeBadge(discount.isActive)],
          rows: rowsOf(discount),
          actions: mayChange ? actionsOf(discount) : [],
        })}
      />
      <RecordSheet maxHeight="92%" start={opened} onChange={setOpened}>
        {(start, close) => <TypeForm start={start} place={PLACE} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}

function rowsOf(discount: DiscountTypeRow) {
  const kind = discount.type === 'percentage' ? 'percentage' : 'fixed amount';
  return [
    { k: 'Code', v: discount.code },
    { k: 'Discount', v: `${discount.valueDisplay} · ${kind}` },
    { k: 'Applies to', v: discount.appliesTo === 'line_item' ? 'Line item' : 'Whole transaction' },
    { k: 'ID required', v: discount.requiresId ? (discount.idLabel ?? 'Yes') : 'No' },
    { k: 'Approval', v: discount.requiresApproval ? 'Required' : 'Not required' },
    { k: 'VAT exemption', v: discount.requiresVatExemption ? 'Yes' : 'No' },
    { k: 'Visible in', v: modulesText(discount) },
    { k: 'Description', v: discount.description ?? '' },
  ];
}
