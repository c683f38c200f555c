import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { areLettersHuge, wordWidth } from '@/kit/letters';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

/** The facts of a record, two to a row. On a phone with very large letters, each has its own. */
export function FieldGrid({ fields }: { fields: readonly { l: string; v: string; mono?: boolean }[] }) {
  const muted = useThemeColor('color-surface-muted');
  const { tablet } = useShellLayout();
  const perRow = areLettersHuge() && !tablet ? 1 : 2;
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        rowGap: 12,
        paddingVertical: 12,
        paddingHorizontal: 6,
        borderRadius: 10,
        backgroundColor: muted,
      }}
    >
      {fields.map(({ l, v, mono = false }, place) => {
        const Value = mono ? Figure : Text;
        const isAlone = perRow === 1 || (place % 2 === 0 && place === fields.length - 1);
        return (
          <View
            key={l}
            accessible
            style={{
              width: isAlone ? '100%' : '50%',
              minWidth: mono ? wordWidth(v, 13) + 2 * 8 : 0,
              maxWidth: '100%',
              paddingHorizontal: 8,
            }}
          >
            <Text size={10} weight="semibold" color="color-text-muted" style={{ textTransform: 'uppercase' }}>
              {l}
            </Text>
            <Value selectable size={13}>
              {v === '' ? '—' : v}
            </Value>
          </View>
        );
      })}
    </View>
  );
}
