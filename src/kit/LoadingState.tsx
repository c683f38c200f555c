import { ActivityIndicator } from 'react-native';

import { StatusArea } from './StatusArea';
import { Text } from './Text';
import { useThemeColor } from './theme/tokens';

export function LoadingState({ label = 'Loading…' }: { label?: string }) {
  const brand = useThemeColor('color-brand');
  return (
    <StatusArea>
      <ActivityIndicator size="large" color={brand} />
      {label !== '' && (
        <Text size={13} color="color-text-muted">
          {label}
        </Text>
      )}
    </StatusArea>
  );
}
