import MapPin from 'lucide-react-native/icons/map-pin';
import { useState } from 'react';

import { branchDraft, NEW_BRANCH, type BranchDraft, type BranchRow } from '@/client/admin/branches';
import { useBranchList, useDeleteBranch } from '@/client/admin/useReferenceData';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { useOpened } from '@/kit/listing/useOpened';
import { activeBadge, activeRow } from '@/kit/records/activeState';
import { RecordDrawer, type RecordAction } from '@/kit/records/RecordDrawer';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { BranchForm } from './BranchForm';

const PLACE = 'Administration · Branches';

/** Where the business sells. */
export function OnlineBranchesScreen() {
  const user = useTerminalAuth((session) => session.user);
  const list = useListState({ active: '' });
  const branches = useBranchList(list.search, list.filters.active, list.page);
  const remove = useDeleteBranch();
  const [opened, setOpened] = useOpened(branches.data?.rows);
  const [edited, setEdited] = useState<BranchDraft | null>(null);

  const actionsOf = (branch: BranchRow): RecordAction[] => {
    const actions: RecordAction[] = [];
    if (userHasPermission(user, 'branches.delete')) {
      actions.push({
        key: 'delete',
        label: 'Delete',
        variant: 'danger',
        disabled: branch.isMain,
        question: {
          title: 'Delete Branch',
          message: `Delete “${branch.name}”? The main branch and branches that still have users can't be deleted.`,
        },
        onPress: () => remove.mutate(branch.id),
      });
    }
    if (userHasPermission(user, 'branches.update')) {
      actions.push({ key: 'edit', label: 'Edit', variant: 'primary', onPress: () => setEdited(branchDraft(branch)) });
    }
    return actions;
  };

  return (
    <OnlineScreen title="Branches">
      <ListPage
        desc="Locations, warehouses and terminals"
        add={{ label: 'Add branch', needs: 'branches.create', onPress: () => setEdited(NEW_BRANCH) }}
        list={list}
        query={branches}
        search={{ placeholder: 'Search branches' }}
        segments={{
          of: 'active',
          options: [
            { key: '', label: 'All' },
            { key: '1', label: 'Active' },
            { key: '0', label: 'Inactive' },
          ],
        }}
        row={branchRow}
        cols={[1.6, 1.8, 0]}
        onOpen={setOpened}
        empty={{ title: 'No branches yet', subtitle: 'Add your first branch.' }}
        noMatch={{ title: 'No matches', subtitle: 'Adjust your filters.' }}
      />
      <RecordDrawer
        place={PLACE}
        detail={opened && { ...detailOf(opened), actions: actionsOf(opened) }}
        onClose={() => setOpened(null)}
      />
      <RecordSheet maxHeight="92%" start={edited} onChange={setEdited}>
        {(start, close) => <BranchForm start={start} place={PLACE} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}

function branchRow({ name, code, city, phone, usersCount, isMain, isActive }: BranchRow) {
  return {
    icon: MapPin,
    title: [code, name].filter(Boolean).join(' · '),
    meta: [city, phone].filter(Boolean).join(' · '),
    value: counted(usersCount, 'user'),
    ...activeRow(isActive, 'info'),
    ...(isMain && ({ tone: 'brand', pill: 'Main', pillTone: 'brand' } as const)),
  };
}

function detailOf(branch: BranchRow) {
  const { addressLine1, addressLine2, city, state, postalCode, country } = branch;
  return {
    title: branch.name,
    badges: [...(branch.isMain ? [{ label: 'Main', tone: 'blue' } as const] : []), activeBadge(branch.isActive)],
    rows: [
      { k: 'Code', v: branch.code ?? '' },
      { k: 'Phone', v: branch.phone ?? '' },
      { k: 'Email', v: branch.email ?? '' },
      { k: 'Address', v: [addressLine1, addressLine2, city, state, postalCode, country].filter(Boolean).join(', ') },
      { k: 'DOH certificate', v: branch.dohCertificateNo ?? '' },
      { k: 'Health region', v: branch.healthRegion ?? '' },
      { k: 'PHIC accreditation', v: branch.phicAccreditationNo ?? '' },
      { k: 'Users', v: String(branch.usersCount) },
    ],
  };
}
