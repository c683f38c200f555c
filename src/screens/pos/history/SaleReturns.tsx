import { View } from 'react-native';

import { usePosReturns } from '@/client/orders/useOrders';
import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { counted, peso } from '@/rules/fmt';
import { ReturnsBody } from '@/screens/returns/ReturnsBody';

interface SaleReturnsProps {
  saleId: string;
  /** Something has come back. Otherwise, a return may still wait for approval. */
  isReturned: boolean;
}

/** The returns of a sale, at the end of its drawer. */
export function SaleReturns({ saleId, isReturned }: SaleReturnsProps) {
  const query = usePosReturns(saleId);
  const returns = query.data;
  if (!isReturned && !returns?.rows.length) return null;
  return (
    <View style={{ gap: 8 }}>
      <View>
        <Text size={13} weight="semibold" accessibilityRole="header">
          Return history
        </Text>
        {returns && (
          <Text size={12} color="color-text-muted">
            {`${counted(returns.count, 'return')} · ${peso(returns.value)} returned`}
          </Text>
        )}
      </View>
      <Card style={{ overflow: 'hidden' }}>
        <ReturnsBody query={query} />
      </Card>
    </View>
  );
}
