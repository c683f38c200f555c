import { useState } from 'react';
import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { Field } from '@/kit/fields/Field';
import { Input } from '@/kit/fields/Input';
import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';

interface WorkspaceFieldProps {
  value: string;
  onChangeText: (workspace: string) => void;
}

/** A device stays with its workspace: it is typed once, and only shown from then on. */
export function WorkspaceField({ value, onChangeText }: WorkspaceFieldProps) {
  const colors = useThemeColors();
  const [editing, setEditing] = useState(value === '');
  if (editing) {
    return (
      <Field label="Workspace">
        <Input
          large
          autoCapitalize="none"
          autoCorrect={false}
          placeholder="your-workspace"
          value={value}
          onChangeText={onChangeText}
        />
      </Field>
    );
  }
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: SPACE.md,
        padding: SPACE.md,
        paddingLeft: SPACE.lg,
        borderRadius: 10,
        borderWidth: 1,
        borderColor: colors['color-border'],
        backgroundColor: colors['color-surface'],
      }}
    >
      <View style={{ flex: 1 }}>
        <Text size={12} color="color-text-muted">
          Workspace
        </Text>
        <Text size={15} weight="semibold" numberOfLines={linesOf(1)}>
          {value}
        </Text>
      </View>
      <Button
        size="sm"
        variant="secondary"
        label="Change"
        accessibilityLabel="Change workspace"
        onPress={() => setEditing(true)}
      />
    </View>
  );
}
