import { memo } from 'react';
import { View } from 'react-native';

import { Eyebrow } from '@/kit/Eyebrow';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

import { LEVELS, withLevel, type PermissionArea } from './permissionModel';
import type { ChangeSelection } from './useRoleEditor';

interface AreaProps {
  area: PermissionArea;
  granted: number;
  total: number;
}

/** An area on a phone. */
export function AreaHeader({ area, granted, total }: AreaProps) {
  return (
    <View style={{ flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 2, paddingTop: 8 }}>
      <View accessibilityRole="header" style={{ flexShrink: 1 }}>
        <Eyebrow color="color-text-muted">{area.label.toUpperCase()}</Eyebrow>
      </View>
      <Eyebrow color="color-text-muted">{`${granted}/${total}`}</Eyebrow>
    </View>
  );
}

interface AreaHeaderRowProps extends AreaProps {
  readOnly: boolean;
  onChange: ChangeSelection;
}

/** An area in a wide window. Its level applies to all of its modules, including those that are filtered out. */
export const AreaHeaderRow = memo(function AreaHeaderRow(props: AreaHeaderRowProps) {
  const { area, granted, total, readOnly, onChange } = props;
  const band = useThemeColor('color-surface-muted');
  return (
    <View
      style={{
        minHeight: 38,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 10,
        paddingHorizontal: 14,
        backgroundColor: band,
      }}
    >
      <View accessibilityRole="header">
        <Eyebrow color="color-text">{area.label.toUpperCase()}</Eyebrow>
      </View>
      <Text size={11.5} color="color-text-muted" style={{ flex: 1 }}>
        {`${granted} of ${total}`}
      </Text>
      {!readOnly && (
        <>
          <Text size={11.5} color="color-text-muted">
            Set all to
          </Text>
          {LEVELS.map(({ value, label }) => (
            <Tappable
              key={value}
              accessibilityLabel={`Set all ${area.label} to ${label}`}
              hitSlop={{ top: 4, bottom: 4 }}
              onPress={() => onChange((now) => withLevel(now, area.modules, value))}
              style={{ minHeight: 38, minWidth: 44, alignItems: 'center', justifyContent: 'center' }}
            >
              <Text size={12} weight="bold" color="color-brand-strong">
                {label}
              </Text>
            </Tappable>
          ))}
        </>
      )}
    </View>
  );
});
