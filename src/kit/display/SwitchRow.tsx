import { Pressable, Switch, View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

// In a browser the thumb of a switch that is on has a property of its own.
const THUMB = { thumbColor: '#ffffff', activeThumbColor: '#ffffff' };

interface SwitchRowProps {
  label: string;
  hint?: string;
  value: boolean;
  onChange: (value: boolean) => void;
}

/** A switch with its label, which takes touches too. */
export function SwitchRow({ label, hint = '', value, onChange }: SwitchRowProps) {
  const colors = useThemeColors();
  return (
    <View style={{ minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 }}>
      <Pressable
        accessible={false}
        focusable={false}
        onPress={() => onChange(!value)}
        style={{ flex: 1, alignSelf: 'stretch', justifyContent: 'center' }}
      >
        <Text>{label}</Text>
        {hint !== '' && (
          <Text size={12} color="color-text-muted">
            {hint}
          </Text>
        )}
      </Pressable>
      <Switch
        {...THUMB}
        accessibilityLabel={label}
        value={value}
        onValueChange={onChange}
        trackColor={{ true: colors['color-brand'], false: colors['color-text-disabled'] }}
      />
    </View>
  );
}
