import { useRouter } from 'expo-router';
import { View } from 'react-native';

import type { DashboardModel } from '@/client/reports/dashboard';
import { Figure } from '@/kit/Figure';
import { areLettersHuge, linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { fmt, peso } from '@/rules/fmt';
import { useSees } from '@/shell/menu/useSees';

import { Card } from './Card';
import { salesBar } from './figureTexts';
import { Line } from './Line';
import { Lines } from './Lines';
import { useModuleAction } from './useModuleAction';

/** What brought the most in the period, each beside the best. */
export function TopProducts({ topProducts }: Pick<DashboardModel, 'topProducts'>) {
  const router = useRouter();
  const colors = useThemeColors();
  const sees = useSees();
  const action = useModuleAction('reports', 'Report ›');
  const best = topProducts[0]?.revenue ?? 0;
  return (
    <Card title="Top Products" action={action}>
      <Lines items={topProducts.slice(0, 5)} empty="No product sales yet">
        {({ id, name, revenue, qty }, first) => (
          <Line
            first={first}
            label={`Open ${name}`}
            also={[peso(revenue), `${fmt.qty(qty)} sold`]}
            onPress={
              id !== '' && sees('products')
                ? () => router.push({ pathname: '/online/products/[id]', params: { id } })
                : undefined
            }
          >
            <View style={{ flex: 1, gap: 5 }}>
              <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 10 }}>
                <Text
                  size={13.5}
                  weight="medium"
                  numberOfLines={linesOf(3)}
                  style={areLettersHuge() ? { width: '100%' } : { flex: 1, minWidth: 0 }}
                >
                  {name}
                </Text>
                <Figure size={13} weight="semibold">
                  {peso(revenue)}
                </Figure>
              </View>
              <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
                <View style={{ flex: 1, height: 5, borderRadius: 3, backgroundColor: colors['color-surface-muted'] }}>
                  <View
                    style={{
                      width: `${salesBar(revenue, best)}%`,
                      height: 5,
                      borderRadius: 3,
                      backgroundColor: colors['color-brand'],
                    }}
                  />
                </View>
                <Text size={11.5} color="color-text-muted">
                  {fmt.qty(qty)} sold
                </Text>
              </View>
            </View>
          </Line>
        )}
      </Lines>
    </Card>
  );
}
