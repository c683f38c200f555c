import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { memo } from 'react';
import { View } from 'react-native';

import { Chip } from '@/kit/controls/Chip';
import { TickBox } from '@/kit/controls/TickBox';
import { Pill } from '@/kit/display/Pill';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { LevelPicker } from './LevelPicker';
import type { ModuleProps } from './ModuleCard';
import { RISKY, toggled } from './permissionModel';

/** A module where the window is wide. */
export const ModuleRow = memo(function ModuleRow(props: ModuleProps) {
  const { module, level, summary, changed, risky, selection, readOnly, onChange, onToggleOpen } = props;
  const colors = useThemeColors();
  const open = selection !== null;
  const Chevron = open ? ChevronDown : ChevronRight;
  return (
    <View
      style={{
        gap: 12,
        paddingVertical: 8,
        paddingHorizontal: 14,
        borderBottomWidth: 1,
        borderBottomColor: colors['color-divider'],
        backgroundColor: open ? colors['color-surface-raised'] : 'transparent',
      }}
    >
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        <Tappable
          aria-expanded={open}
          accessibilityLabel={`${module.name}. ${open ? 'Hide' : 'Show'} actions`}
          also={[changed ? 'CHANGED' : undefined, risky ? 'Includes risky actions' : undefined, summary]}
          onPress={() => onToggleOpen(module.key)}
          style={{ flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 }}
        >
          <Chevron size={16} color={colors['color-text-muted']} />
          <View style={{ flex: 1 }}>
            <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
              <Text size={13.5} weight="semibold" numberOfLines={1} style={{ flexShrink: 1 }}>
                {module.name}
              </Text>
              {changed && (
                <Text size={9.5} weight="bold" color="color-brand-strong">
                  CHANGED
                </Text>
              )}
              {risky && (
                <View style={{ width: 7, height: 7, borderRadius: 4, backgroundColor: colors['color-warning'] }} />
              )}
            </View>
            <Text size={12} color="color-text-muted" numberOfLines={linesOf(1)}>
              {summary}
            </Text>
          </View>
        </Tappable>
        {level === 'custom' && (
          <View>
            <Pill label="Custom" tone="warning" />
          </View>
        )}
        <View style={{ width: 272 }}>
          <LevelPicker module={module} level={level} readOnly={readOnly} onChange={onChange} />
        </View>
      </View>
      {selection && (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingLeft: 24, paddingBottom: 6 }}>
          {module.actions.map(({ id, label, tier }) => (
            <Chip
              key={id}
              role="checkbox"
              label={label}
              count={tier === RISKY ? 'risky' : undefined}
              icon={<TickBox on={selection.has(id)} />}
              selected={selection.has(id)}
              disabled={readOnly}
              height={38}
              onPress={() => onChange((now) => toggled(now, id))}
            />
          ))}
        </View>
      )}
    </View>
  );
});
