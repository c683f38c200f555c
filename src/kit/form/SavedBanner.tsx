import CircleCheck from 'lucide-react-native/icons/circle-check';
import { View } from 'react-native';

import { AlertText } from '@/kit/AlertText';
import { useThemeColors } from '@/kit/theme/tokens';

/** Shown over a form that "Save & add another" has emptied. Without a name there is nothing to say. */
export function SavedBanner({ name = '' }: { name?: string }) {
  const colors = useThemeColors();
  if (name === '') return null;
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: 8,
        paddingVertical: 10,
        paddingHorizontal: 14,
        borderRadius: 12,
        backgroundColor: colors['color-success-soft'],
      }}
    >
      <CircleCheck size={16} color={colors['color-success']} />
      <AlertText size={12.5} weight="semibold" color="color-success" style={{ flex: 1, minWidth: 0 }}>
        {`“${name.trim()}” saved — ready for the next one`}
      </AlertText>
    </View>
  );
}
