import type { Href } from 'expo-router';

import type { DashboardModel } from '@/client/reports/dashboard';
import type { Sees } from '@/shell/menu/useSees';

type Collection = Pick<DashboardModel['collections'][number], 'drawerSource' | 'drawerId'>;
type Activity = Pick<DashboardModel['activity'][number], 'type' | 'drawerId' | 'url'>;

export function collectionHref({ drawerSource, drawerId }: Collection, sees: Sees): Href | undefined {
  return drawerSource === 'pos' && drawerId !== null && sees('sale') ? saleHref(drawerId) : undefined;
}

export function activityHref({ type, drawerId, url }: Activity, sees: Sees): Href | undefined {
  if (type === 'order' && drawerId !== null && sees('orders')) {
    return { pathname: '/online/order/[id]', params: { id: drawerId } };
  }
  if (type === 'pos' && drawerId !== null && sees('sale')) return saleHref(drawerId);
  if (type === 'goods_receipt' && sees('receipt')) {
    const id = url?.split('/').at(-1);
    return id ? { pathname: '/online/goods-receipt/[id]', params: { id } } : undefined;
  }
  return type === 'expense' && sees('expense') ? '/online/expenses' : undefined;
}

function saleHref(id: string): Href {
  return { pathname: '/online/history', params: { open: id } };
}
