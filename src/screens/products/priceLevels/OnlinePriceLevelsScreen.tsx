import Tag from 'lucide-react-native/icons/tag';
import { useState } from 'react';

import { levelDraft, NEW_LEVEL, type LevelDraft, type PriceLevel } from '@/client/products/priceLevels';
import { useDeletePriceLevel, usePriceLevelList } from '@/client/products/usePriceLevels';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { RecordAction } from '@/kit/records/RecordDrawer';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { LevelForm } from './LevelForm';

const PLACE = 'Administration · Price Levels';

export function OnlinePriceLevelsScreen() {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'settings.manage'));
  const levels = usePriceLevelList();
  const remove = useDeletePriceLevel();
  const [opened, setOpened] = useState<LevelDraft | null>(null);

  const actionsOf = (level: PriceLevel): RecordAction[] => [
    {
      key: 'delete',
      label: 'Delete',
      variant: 'danger',
      disabled: level.isDefault,
      question: {
        title: 'Delete Price Level',
        message: `Delete “${level.name}”? It can't be deleted while customers use it as their preferred price level.`,
      },
      onPress: () => remove.mutate(level.id),
    },
    { key: 'edit', label: 'Edit', variant: 'primary', onPress: () => setOpened(levelDraft(level)) },
  ];

  return (
    <OnlineScreen title="Price Levels">
      <RecordList
        desc="Retail, wholesale and custom tiers"
        place={PLACE}
        add={{ label: 'Add level', needs: 'settings.manage', onPress: () => setOpened(NEW_LEVEL) }}
        query={levels}
        search={{
          placeholder: 'Search price levels',
          textOf: ({ name, code, description }) => `${name} ${code ?? ''} ${description ?? ''}`,
        }}
        empty={{ title: 'No price levels yet', subtitle: 'Add tiers like Wholesale or Distributor.' }}
        countNote=" · inactive levels are hidden"
        cols={[1.2, 2.4, 0]}
        row={(level) => ({
          icon: Tag,
          tone: level.isDefault ? 'brand' : 'success',
          title: level.name,
          meta: level.description ?? level.code ?? undefined,
          value: markupOf(level),
          pill: level.isDefault ? 'Default' : 'Active',
        })}
        detail={(level) => ({
          title: level.name,
          badges: [level.isDefault ? { label: 'Default', tone: 'blue' } : { label: 'Active', tone: 'green' }],
          rows: [
            { k: 'Code', v: level.code ?? '' },
            { k: 'Markup', v: markupOf(level) },
            { k: 'Sort order', v: String(level.sortOrder) },
            { k: 'Description', v: level.description ?? '' },
          ],
          actions: mayChange ? actionsOf(level) : [],
        })}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <LevelForm start={start} place={PLACE} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}

function markupOf({ isDefault, markupPercent }: PriceLevel): string {
  if (isDefault) return 'Base';
  return markupPercent === 0 ? '—' : `+${markupPercent}%`;
}
