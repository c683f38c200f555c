import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/palette';

import { FIELD_HEIGHT } from './fieldHeight';
import { Input } from './Input';
import { PlainInput, type PlainInputProps } from './PlainInput';

interface TextFieldProps extends PlainInputProps {
  label?: string;
  icon?: ReactNode;
  /** For several lines of text: keeps the icon beside the first line. */
  iconTop?: boolean;
  /** Marks the main field of its form. */
  hero?: boolean;
  trailingHint?: ReactNode;
  containerStyle?: StyleProp<ViewStyle>;
}

export function TextField({
  label,
  icon,
  iconTop = false,
  hero = false,
  trailingHint,
  containerStyle,
  style,
  ...rest
}: TextFieldProps) {
  const colors = useThemeColors();
  const input = { accessibilityLabel: label, ...rest };
  return (
    <View style={containerStyle}>
      {label !== undefined && (
        <Text size={11.5} weight="semibold" color="color-text-muted" style={{ marginBottom: 5 }}>
          {label}
        </Text>
      )}
      {icon === undefined ? (
        <>
          <Input {...input} style={[hero && { fontSize: 14, fontWeight: 'bold' }, style]} />
          {trailingHint}
        </>
      ) : (
        <View
          style={{
            flexDirection: 'row',
            alignItems: iconTop ? 'flex-start' : 'center',
            gap: 10,
            minHeight: FIELD_HEIGHT,
            paddingHorizontal: 11,
            paddingVertical: iconTop ? 11 : 0,
            borderRadius: 9,
            borderWidth: 1,
            borderColor: colors.borderStrong,
            backgroundColor: colors.surfaceRaised,
          }}
        >
          <View style={{ marginTop: iconTop ? 2 : 0 }}>{icon}</View>
          <PlainInput
            {...input}
            style={[{ flex: 1, minWidth: 0, minHeight: iconTop ? 0 : FIELD_HEIGHT, paddingVertical: 0 }, style]}
          />
          {trailingHint}
        </View>
      )}
    </View>
  );
}
