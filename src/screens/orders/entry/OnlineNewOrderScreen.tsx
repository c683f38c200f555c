import { useLocalSearchParams } from 'expo-router';

import { useCustomer } from '@/client/customers/useCustomers';
import { ORDERING } from '@/client/orders/orders';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { OrderForm } from './OrderForm';

/** Sells to a customer on account, or holds the goods for them. */
export function OnlineNewOrderScreen() {
  const { customerId = '' } = useLocalSearchParams<{ customerId?: string }>();
  return (
    <OnlineScreen title="New order" needs={ORDERING} skeleton={<PageSkeleton />}>
      {customerId === '' ? <OrderForm customer={null} /> : <OrderFor key={customerId} customerId={customerId} />}
    </OnlineScreen>
  );
}

/** Whoever can't be read is chosen by hand. */
function OrderFor({ customerId }: { customerId: string }) {
  const { data = null, isFetchedAfterMount } = useCustomer(customerId);
  return isFetchedAfterMount ? <OrderForm customer={data} /> : <PageSkeleton />;
}
