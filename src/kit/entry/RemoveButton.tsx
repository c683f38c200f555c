import Trash2 from 'lucide-react-native/icons/trash-2';

import { Tappable } from '@/kit/Tappable';
import { useThemeColors } from '@/kit/theme/tokens';

/** Takes a line out of a document that is being entered. */
export function RemoveButton({ name, onPress }: { name: string; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Tappable
      accessibilityLabel={`Remove ${name}`}
      hitSlop={4}
      onPress={onPress}
      style={{
        width: 36,
        height: 36,
        marginVertical: -4,
        marginRight: -6,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      <Trash2 size={17} color={colors['color-text-muted']} />
    </Tappable>
  );
}
