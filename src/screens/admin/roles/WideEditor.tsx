import { FlashList } from '@shopify/flash-list';
import { View } from 'react-native';

import { AboveKeyboard } from '@/kit/AboveKeyboard';
import { Card } from '@/kit/Card';
import { Chip } from '@/kit/controls/Chip';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { TickBox } from '@/kit/controls/TickBox';
import { Note } from '@/kit/display/Note';
import { Pill } from '@/kit/display/Pill';
import { StepCard } from '@/kit/fields/StepCard';
import { FormBar } from '@/kit/form/FormBar';
import { SearchField } from '@/kit/picker/SearchField';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

import { AreaHeaderRow } from './AreaHeader';
import { WHOLE_VIEW } from './editorRows';
import { ModuleRow } from './ModuleRow';
import { countIn } from './permissionModel';
import { ReviewRail } from './ReviewRail';
import type { EditorProps } from './EditorProps';
import { kindOf, staffOf } from './roleKind';

const STAY = { disabled: true };

export function WideEditor(props: EditorProps) {
  const { role, model, editing, locked, rows, totals, changes, risks, onChange, onToggleOpen } = props;
  const { dirty, busy } = editing;
  const { words, tone } = kindOf(role);
  const readOnly = locked !== null;
  return (
    <AboveKeyboard style={{ flex: 1 }}>
      <View style={{ flex: 1, gap: 12, padding: 12, paddingBottom: 0 }}>
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
          <View>
            <Pill label={words} tone={tone} />
          </View>
          <Text size={12.5} color="color-text-muted">
            {`${staffOf(role)} ${role.usersCount === 1 ? 'has' : 'have'} this role · ${totals}`}
          </Text>
        </View>
        {readOnly && <Note tone="muted" locked text={role.isOwner ? OWNER_LOCKED : locked} />}
        <View style={{ flex: 1, flexDirection: 'row', gap: 12 }}>
          <Card style={{ flex: 1, marginBottom: 12, overflow: 'hidden' }}>
            <FlashList
              data={rows}
              keyExtractor={({ key }) => key}
              getItemType={(row) => ('area' in row ? 'area' : 'module')}
              renderItem={({ item }) =>
                'area' in item ? (
                  <AreaHeaderRow
                    area={item.area}
                    granted={item.granted}
                    total={item.total}
                    readOnly={readOnly}
                    onChange={onChange}
                  />
                ) : (
                  <ModuleRow {...item.state} readOnly={readOnly} onChange={onChange} onToggleOpen={onToggleOpen} />
                )
              }
              extraData={readOnly}
              keyboardShouldPersistTaps="handled"
              maintainVisibleContentPosition={STAY}
              ListHeaderComponent={<EditorSteps {...props} />}
              ListEmptyComponent={<EmptyResults {...props} />}
            />
          </Card>
          <ReviewRail step={readOnly ? 2 : 3} model={model} editing={editing} changes={changes} risks={risks} />
        </View>
      </View>
      {!readOnly && (
        <FormBar
          summary={<Status {...props} />}
          actions={[
            { label: 'Discard', secondary: true, onDevice: true, disabled: !dirty || busy, onPress: editing.discard },
            {
              label: dirty ? `Save ${counted(editing.changes, 'change')}` : 'Save changes',
              busy,
              disabled: !dirty,
              onPress: () => editing.save(),
            },
          ]}
        />
      )}
    </AboveKeyboard>
  );
}

const OWNER_LOCKED = "Owner role — the owner always has full access, so its permissions can't be changed.";

function Status({ role, editing, changes }: EditorProps) {
  if (!editing.dirty && !editing.justSaved) return <Text color="color-text-muted">No unsaved changes.</Text>;
  return (
    <View>
      {editing.dirty ? (
        <Pill
          tone="brand"
          label={`${counted(editing.changes, 'unsaved change')} · ${counted(changes.length, 'area')}`}
        />
      ) : (
        <Pill tone="success" label={`Saved · ${staffOf(role)} updated`} />
      )}
    </View>
  );
}

const LEGEND = [
  ['View', 'see records'],
  ['Edit', 'also add and change'],
  ['Full', 'also delete, void, approve'],
] as const;

function EditorSteps({ model, editing, locked, presets, preset, onPreset }: EditorProps) {
  const { selection, view, show } = editing;
  const warning = useThemeColor('color-warning');
  const readOnly = locked !== null;
  const tabs = [{ id: 'all', label: 'All areas', modules: model.modules }, ...model.areas];
  return (
    <>
      {!readOnly && (
        <StepCard flat n={1} title="Start from a template" sub="Optional — pick the closest job, then adjust below">
          <ChoiceGroup
            look="cards"
            perRow={3}
            label="Start from a template"
            options={presets.map(({ id, label, desc, ids }) => ({
              value: id,
              label,
              hint: desc,
              tag: `${ids.size} permissions`,
            }))}
            value={preset}
            onChange={onPreset}
          />
        </StepCard>
      )}
      <StepCard
        flat
        n={readOnly ? 1 : 2}
        title="Choose what this role can do"
        sub="Set a level per area · open a row to pick individual actions"
      >
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
          <View style={{ flex: 1 }}>
            <SearchField
              placeholder="Search areas or actions — e.g. void, refund, bank"
              accessibilityLabel="Search areas or actions"
              autoCapitalize="none"
              value={view.query}
              onChangeText={(query) => show({ query })}
            />
          </View>
          {!readOnly && (
            <Chip
              role="checkbox"
              label="Changed only"
              icon={<TickBox on={view.changedOnly} size={14} />}
              selected={view.changedOnly}
              onPress={() => show({ changedOnly: !view.changedOnly })}
            />
          )}
        </View>
        <View role="tablist" style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
          {tabs.map(({ id, label, modules }) => {
            const { granted, total } = countIn(modules, selection);
            return (
              <Chip
                key={id}
                solidActive
                role="tab"
                label={label}
                count={`${granted}/${total}`}
                selected={view.area === id}
                onPress={() => show({ area: id })}
              />
            );
          })}
        </View>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 14 }}>
          {LEGEND.map(([level, meaning]) => (
            <Text key={level} size={11.5} color="color-text-muted">
              <Text size={11.5} weight="bold">
                {level}
              </Text>
              {` — ${meaning}`}
            </Text>
          ))}
          <View style={{ width: 7, height: 7, marginLeft: -8, borderRadius: 4, backgroundColor: warning }} />
        </View>
      </StepCard>
    </>
  );
}

function EmptyResults({ editing: { view, show } }: EditorProps) {
  const nothingChanged = view.changedOnly && view.query.trim() === '';
  const { area, query, changedOnly } = WHOLE_VIEW;
  return (
    <View style={{ alignItems: 'center', gap: 10, padding: 28 }}>
      <Text weight="semibold">{nothingChanged ? 'Nothing changed yet' : `No areas match "${view.query}"`}</Text>
      <Tappable hitSlop={14} onPress={() => show({ area, query, changedOnly })}>
        <Text weight="bold" color="color-brand-strong">
          Clear filters
        </Text>
      </Tappable>
    </View>
  );
}
