import Ruler from 'lucide-react-native/icons/ruler';
import { useState } from 'react';

import { NEW_UNIT, unitDraft, type UnitDraft, type UnitRow } from '@/client/admin/units';
import { useDeleteUnit, useToggleUnit, useUnitRows } from '@/client/admin/useReferenceData';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { activeBadge, activeRow } from '@/kit/records/activeState';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { switchableActions } from '@/screens/admin/switchableActions';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { UnitForm } from './UnitForm';

const PLACE = 'Administration · Units of Measure';

/** What products are counted and packed in. */
export function OnlineUnitsScreen() {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'settings.manage'));
  const units = useUnitRows();
  const toggle = useToggleUnit();
  const remove = useDeleteUnit();
  const [opened, setOpened] = useState<UnitDraft | null>(null);

  const actionsOf = (unit: UnitRow) =>
    switchableActions(unit, {
      question: {
        title: 'Delete Unit',
        message: `Delete “${unit.name}”? Products already using it keep working only if you disable it instead.`,
      },
      remove: remove.mutate,
      toggle: toggle.mutate,
      edit: () => setOpened(unitDraft(unit)),
    });

  return (
    <OnlineScreen title="Units of Measure">
      <RecordList
        desc="Base and pack units for selling"
        place={PLACE}
        add={{ label: 'Add unit', needs: 'settings.manage', onPress: () => setOpened(NEW_UNIT) }}
        query={units}
        search={{
          placeholder: 'Search units',
          textOf: ({ name, defaultContentUnit }) => `${name} ${defaultContentUnit ?? ''}`,
        }}
        empty={{ title: 'No units yet', subtitle: 'Add units like box or bottle.' }}
        cols={[1.4, 1.6, 0]}
        row={({ name, defaultContentUnit, isSystem, isActive }) => ({
          icon: Ruler,
          title: name,
          meta: defaultContentUnit === null ? undefined : `Default content: ${defaultContentUnit}`,
          value: isSystem ? 'System' : 'Custom',
          ...activeRow(isActive, 'info'),
        })}
        detail={(unit) => ({
          title: unit.name,
          badges: [{ label: unit.isSystem ? 'System' : 'Custom', tone: 'blue' }, activeBadge(unit.isActive)],
          rows: [
            { k: 'Default content unit', v: unit.defaultContentUnit ?? '' },
            { k: 'Type', v: unit.isSystem ? 'System default' : 'Custom' },
          ],
          actions: mayChange ? actionsOf(unit) : [],
        })}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <UnitForm start={start} place={PLACE} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}
