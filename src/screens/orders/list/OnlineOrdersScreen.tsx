import { useRouter } from 'expo-router';

import { ORDERING, type OrderListRow } from '@/client/orders/orders';
import { useDeleteOrder, useOrderList } from '@/client/orders/useOrders';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { FilterDates } from '@/kit/listing/FilterDates';
import { ListPage } from '@/kit/listing/ListPage';
import { rangeLabel } from '@/kit/listing/rangeLabel';
import { searchedDays } from '@/kit/listing/searchedDays';
import { useListState } from '@/kit/listing/useListState';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useToday } from '@/kit/useClock';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { ORDER_STATUS, orderRow } from './orderRow';

/** The orders of customers, at first those of today. */
export function OnlineOrdersScreen() {
  const router = useRouter();
  const today = useToday();
  const list = useListState({ status: '', from: today, to: today });
  const { filters, search, page } = list;
  const { status, from, to } = filters;
  const orders = useOrderList({ ...filters, search, page });
  const deleting = useDeleteOrder();
  const mayDelete = useTerminalAuth(({ user }) => userHasPermission(user, 'orders.delete'));
  const { confirm, confirmSheet } = useConfirm();

  const askDelete = (order: OrderListRow) =>
    confirm({
      title: 'Delete order',
      subtitle: order.no,
      message: 'Delete this draft? Its reserved stock is released. This cannot be undone.',
      confirmLabel: 'Delete',
      onConfirm: () => deleting.mutate(order),
    });

  return (
    <OnlineScreen title="Orders">
      <ListPage
        desc="Customer orders on account or paid"
        add={{ label: 'New', needs: ORDERING, offline: true, onPress: () => router.push('/online/order-new') }}
        list={list}
        query={orders}
        search={{ placeholder: 'Search order no. or customer' }}
        segments={{
          of: 'status',
          options: [
            { key: '', label: 'All' },
            { key: 'pending', label: 'Draft', dot: 'muted' },
            { key: 'confirmed', label: 'Confirmed', dot: 'info' },
            { key: 'returned', label: 'Returned', dot: 'warning' },
            { key: 'cancelled', label: 'Cancelled', dot: 'danger' },
          ],
        }}
        filtersLabel="Advanced filters"
        filters={<FilterDates list={list} />}
        tags={[
          { label: ORDER_STATUS.get(status)?.label ?? '', of: ['status'] },
          { label: from === today && to === today ? '' : rangeLabel(from, to) || 'Any date', of: ['from', 'to'] },
        ]}
        row={orderRow}
        cols={[2, 1.7, 0.8]}
        onOpen={({ id }) => router.push({ pathname: '/online/order/[id]', params: { id } })}
        onHold={mayDelete ? askDelete : undefined}
        canHold={({ status: state }) => state === 'pending'}
        count="order"
        empty={{
          title: 'No orders',
          subtitle: 'Orders you create today appear here. For older ones, change the dates.',
        }}
        noMatch={{ title: 'No orders', subtitle: searchedDays('orders', filters) }}
      />
      {confirmSheet}
    </OnlineScreen>
  );
}
