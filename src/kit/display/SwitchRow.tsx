import { Pressable, Switch, View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { Pill } from './Pill';

// In a browser the thumb of a switch that is on has a property of its own.
const THUMB = { thumbColor: '#ffffff', activeThumbColor: '#ffffff' };

interface SwitchRowProps {
  label: string;
  hint?: string;
  /** Says beside the label for whom it is. */
  tag?: string;
  value: boolean;
  onChange: (value: boolean) => void;
}

/** A switch with its label, which takes touches too. */
export function SwitchRow({ label, hint = '', tag = '', value, onChange }: SwitchRowProps) {
  const colors = useThemeColors();
  return (
    <View style={{ minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 }}>
      <Pressable
        accessible={false}
        // Android says these words with the switch.
        importantForAccessibility="no-hide-descendants"
        tabIndex={-1}
        onPress={() => onChange(!value)}
        style={{ flex: 1, alignSelf: 'stretch', justifyContent: 'center' }}
      >
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
          <Text style={{ flexShrink: 1 }}>{label}</Text>
          {tag !== '' && <Pill tone="success" label={tag} />}
        </View>
        {hint !== '' && (
          <Text size={12} color="color-text-muted">
            {hint}
          </Text>
        )}
      </Pressable>
      <Switch
        {...THUMB}
        accessibilityLabel={label}
        accessibilityValue={{ text: [tag, hint].filter(Boolean).join(', ') }}
        value={value}
        onValueChange={onChange}
        trackColor={{ true: colors['color-brand'], false: colors['color-text-disabled'] }}
      />
    </View>
  );
}
