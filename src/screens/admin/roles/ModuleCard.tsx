import Check from 'lucide-react-native/icons/check';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { memo } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ModuleState } from './editorRows';
import { LevelPicker } from './LevelPicker';
import { RISKY, toggled, type PermissionAction } from './permissionModel';
import type { ChangeSelection } from './useRoleEditor';

export interface ModuleProps extends ModuleState {
  readOnly: boolean;
  onChange: ChangeSelection;
  onToggleOpen: (key: string) => void;
}

/** A module on a phone. */
export const ModuleCard = memo(function ModuleCard(props: ModuleProps) {
  const { module, level, granted, summary, changed, selection, readOnly, onChange, onToggleOpen } = props;
  const colors = useThemeColors();
  const open = selection !== null;
  const total = module.actions.length;
  const Chevron = open ? ChevronDown : ChevronRight;
  return (
    <Card style={[{ gap: 10, padding: 12 }, changed && { borderColor: colors['color-brand'] }]}>
      <Tappable
        aria-expanded={open}
        accessibilityLabel={`${module.name}, ${granted} of ${total} allowed. ${open ? 'Hide' : 'Show'} actions`}
        also={[level === 'custom' ? 'CUSTOM' : undefined]}
        hitSlop={{ top: 8, bottom: 4 }}
        onPress={() => onToggleOpen(module.key)}
        style={{ minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 8 }}
      >
        <Text weight="semibold" numberOfLines={linesOf(1)} style={{ flexShrink: 1 }}>
          {module.name}
        </Text>
        {changed && <View style={{ width: 7, height: 7, borderRadius: 4, backgroundColor: colors['color-brand'] }} />}
        {level === 'custom' && (
          <Text size={10} weight="bold" color="color-warning">
            CUSTOM
          </Text>
        )}
        <View style={{ flex: 1 }} />
        <Text aria-hidden size={12.5} weight="semibold" color="color-text-muted">
          {`${granted}/${total}`}
        </Text>
        <Chevron size={18} color={colors['color-text-muted']} />
      </Tappable>
      <LevelPicker module={module} level={level} readOnly={readOnly} onChange={onChange} />
      {selection ? (
        <View>
          {module.actions.map((action) =>
            readOnly ? (
              <HeldAction key={action.id} action={action} held={selection.has(action.id)} />
            ) : (
              <SwitchRow
                key={action.id}
                label={action.label}
                hint={action.tier === RISKY ? 'Sensitive action' : ''}
                value={selection.has(action.id)}
                onChange={() => onChange((now) => toggled(now, action.id))}
              />
            ),
          )}
        </View>
      ) : (
        <Text size={12} color="color-text-muted" numberOfLines={linesOf(2)}>
          {summary}
        </Text>
      )}
    </Card>
  );
});

function HeldAction({ action, held }: { action: PermissionAction; held: boolean }) {
  const colors = useThemeColors();
  return (
    <View style={{ minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 10 }}>
      <View role="img" accessibilityLabel={held ? 'Allowed' : 'Not allowed'}>
        <Check size={16} color={colors[held ? 'color-success' : 'color-text-disabled']} />
      </View>
      <Text color={held ? 'color-text' : 'color-text-subtle'} style={{ flexShrink: 1 }}>
        {action.label}
      </Text>
    </View>
  );
}
