import type { Pesos } from '@/rules/money';

/** Everything that the dashboard shows. */
export interface DashboardRecord {
  summary: DashboardSummary;
  revenue_chart: { data: { period: string; total: Pesos; expenses: Pesos }[] };
  top_products: { data: { product_id: string; product_name: string; total_revenue: Pesos; total_qty: number }[] };
  recent_collections: { data: RecentCollection[] };
  recent_activity: { data: RecentEvent[] };
  inventory_alerts: Record<'out_of_stock' | 'low_stock' | 'near_expiry', StockAlert[]>;
  outstanding_ar: {
    total_outstanding: Pesos;
    aging: { label: string; amount: Pesos }[];
    top_unpaid: { customer_id: string; customer_name: string; outstanding: Pesos }[];
  };
}

export interface DashboardSummary {
  /** The change is null when there is nothing to compare with. */
  revenue: { current: Pesos; change_percent: number | null };
  expenses: Pesos;
  profit: Pesos;
  outstanding_ar: Pesos;
  pos: { total: Pesos; total_txns: number };
  sales: { total_txns: number };
  orders: { pending: number };
  /** Only a device has one. */
  backup?: { last_at: string | null; has_data: boolean };
  receivables_overdue: { count: number; amount: Pesos; over_30: number };
  inventory_alerts: Record<'low_stock' | 'out_of_stock' | 'expiring_soon' | 'expired', number>;
}

export interface RecentCollection {
  reference: string;
  label: string;
  amount: Pesos;
  status: string;
  status_color: string;
  date: string;
  drawer_source: string;
  drawer_id: string;
}

export interface RecentEvent {
  type: string;
  title: string;
  subtitle: string;
  occurred_at: string;
  color: string;
  reference?: string | null;
  /** Either the page that shows the event, or the drawer. */
  url?: string;
  drawer_source?: string;
  drawer_id?: string;
}

export interface StockAlert {
  product_name: string;
  variant_name?: string | null;
  warehouse_name?: string;
  qty_on_hand?: number;
  expiry_date?: string;
  days_until_expiry?: number;
}
