import type { Href } from 'expo-router';
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';
import Boxes from 'lucide-react-native/icons/boxes';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import ChartColumn from 'lucide-react-native/icons/chart-column';
import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign';
import ClipboardCheck from 'lucide-react-native/icons/clipboard-check';
import Clock from 'lucide-react-native/icons/clock';
import CreditCard from 'lucide-react-native/icons/credit-card';
import FilePlus from 'lucide-react-native/icons/file-plus';
import FileText from 'lucide-react-native/icons/file-text';
import KeyRound from 'lucide-react-native/icons/key-round';
import Landmark from 'lucide-react-native/icons/landmark';
import Layers from 'lucide-react-native/icons/layers';
import ListOrdered from 'lucide-react-native/icons/list-ordered';
import MapPin from 'lucide-react-native/icons/map-pin';
import Monitor from 'lucide-react-native/icons/monitor';
import Package from 'lucide-react-native/icons/package';
import PackageOpen from 'lucide-react-native/icons/package-open';
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import Receipt from 'lucide-react-native/icons/receipt';
import Route from 'lucide-react-native/icons/route';
import Ruler from 'lucide-react-native/icons/ruler';
import Settings from 'lucide-react-native/icons/settings';
import ShoppingCart from 'lucide-react-native/icons/shopping-cart';
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import Store from 'lucide-react-native/icons/store';
import Tag from 'lucide-react-native/icons/tag';
import Truck from 'lucide-react-native/icons/truck';
import Undo from 'lucide-react-native/icons/undo-2';
import Users from 'lucide-react-native/icons/users';

import { canSeeApprovals } from '@/client/admin/approvals';
import { ORDERING } from '@/client/orders/orders';
import { moduleEnabled, userHasAll, userHasPermission, type Needs } from '@/client/session/access';
import type { IconType } from '@/kit/IconType';
import type { Tone } from '@/kit/theme/tones';
import { hasBranches, hasInvoices, hasOtherTills, hasWarehouses, receiptDocName } from '@/rules/activeMode';
import type { Permission } from '@/rules/permissions';
import type { AuthUser } from '@/rules/records/AuthUser';

type ShowRule = (user: AuthUser | null) => boolean;

/** A part of the app that can be opened from the menus. */
export interface ShellModule {
  key: string;
  label: string;
  desc: string;
  icon: IconType;
  tone: Tone;
  /** A module without a path doesn't have a screen yet. */
  href?: Extract<Href, string>;
  show: ShowRule;
  /** Whoever has one of these can use the page too, though no menu shows it: a search or an old link leads there. */
  readers?: readonly Permission[];
  /** A device of its own has nothing to show there. */
  serverOnly?: true;
}

const always: ShowRule = () => true;

function may(needs: Needs, moduleSwitch?: string): ShowRule {
  return (user) => userHasAll(user, needs) && (moduleSwitch === undefined || moduleEnabled(user, moduleSwitch));
}

const TABLE = {
  pos: {
    key: 'pos',
    label: 'POS Terminal',
    desc: 'Open the full-screen register',
    icon: Monitor,
    tone: 'brand',
    href: '/online',
    show: always,
  },
  transactions: {
    key: 'transactions',
    label: 'Transactions',
    desc: 'POS and order sales for this branch',
    icon: Receipt,
    tone: 'info',
    href: '/online/history',
    show: always,
  },
  returns: {
    key: 'returns',
    label: 'Returns',
    desc: 'Refunds and exchanges against receipts',
    icon: Undo,
    tone: 'warning',
    href: '/online/returns',
    show: may('orders.read'),
    readers: ['pos.transactions.read', 'pos.transactions.return', 'orders.return'],
  },
  sessions: {
    key: 'sessions',
    label: 'Sessions',
    desc: 'Till sessions, cash counts and variances',
    icon: Clock,
    tone: 'info',
    href: '/online/sessions',
    show: may('pos.session.read'),
  },
  terminals: {
    key: 'terminals',
    label: 'Terminals',
    desc: 'Enrolled tills and their printers',
    icon: Monitor,
    tone: 'muted',
    show: hasOtherTills,
  },
  products: {
    key: 'products',
    label: 'Products',
    desc: 'Catalog, pricing and units',
    icon: Package,
    tone: 'info',
    href: '/online/products',
    show: may('products.read', 'products'),
  },
  categories: {
    key: 'categories',
    label: 'Categories',
    desc: 'Group products for browsing and reports',
    icon: Layers,
    tone: 'info',
    href: '/online/products/categories',
    show: may('categories.read', 'products'),
  },
  branchcatalog: {
    key: 'branchcatalog',
    label: 'Branch Catalog',
    desc: 'Which products each branch sells',
    icon: Store,
    tone: 'info',
    href: '/online/products/branch-catalog',
    show: (user) => hasBranches() && may('products.read', 'products')(user),
    serverOnly: true,
  },
  pricelist: {
    key: 'pricelist',
    label: 'Price List',
    desc: 'Selling prices by tier',
    icon: ListOrdered,
    tone: 'brand',
    href: '/online/products/price-list',
    show: may('products.read', 'products'),
  },
  stock: {
    key: 'stock',
    label: 'Stock Levels',
    desc: 'On-hand stock and low-stock items',
    icon: Boxes,
    tone: 'brand',
    href: '/online/stock',
    show: may('inventory.read', 'inventory'),
  },
  receipts: {
    key: 'receipts',
    get label() {
      return receiptDocName('Title');
    },
    desc: 'Incoming deliveries from suppliers',
    icon: PackageOpen,
    tone: 'success',
    href: '/online/receiving',
    // Where there are warehouses, one has to be chosen, which takes this right to read.
    show: (user) =>
      may('inventory.receive', 'inventory')(user) && (!hasWarehouses() || userHasPermission(user, 'inventory.read')),
    readers: ['inventory.read'],
  },
  adjustments: {
    key: 'adjustments',
    label: 'Adjustments',
    desc: 'Damages, losses and recounts',
    icon: SlidersHorizontal,
    tone: 'warning',
    href: '/online/adjustments',
    show: may(['inventory.adjust', 'inventory.read'], 'inventory'),
    readers: ['inventory.read'],
  },
  movements: {
    key: 'movements',
    label: 'Movements',
    desc: 'Every stock in and out, in order',
    icon: ArrowLeftRight,
    tone: 'info',
    href: '/online/movements',
    show: may('inventory.read', 'inventory'),
  },
  expiry: {
    key: 'expiry',
    label: 'Expiry Tracking',
    desc: 'Batches nearing their expiry date',
    icon: CalendarClock,
    tone: 'warning',
    href: '/online/expiry',
    show: may('inventory.read', 'inventory'),
  },
  suppliers: {
    key: 'suppliers',
    label: 'Suppliers',
    desc: 'Vendors and contact details',
    icon: Truck,
    tone: 'info',
    href: '/online/suppliers',
    show: may('inventory.read', 'inventory'),
  },
  distribution: {
    key: 'distribution',
    label: 'Distribution',
    desc: 'Lot traceability and recalls',
    icon: Route,
    tone: 'info',
    href: '/online/distribution',
    show: may('distribution.view', 'distribution'),
  },
  expenses: {
    key: 'expenses',
    label: 'Expenses',
    desc: 'Business costs by category',
    icon: PiggyBank,
    tone: 'warning',
    href: '/online/expenses',
    show: may('expenses.create', 'expenses'),
    readers: ['expenses.read'],
  },
  invoices: {
    key: 'invoices',
    label: 'Invoices',
    desc: 'Open, overdue and paid',
    icon: FileText,
    tone: 'info',
    href: '/online/invoices',
    show: may('invoices.read', 'invoices'),
    serverOnly: true,
  },
  orders: {
    key: 'orders',
    label: 'Orders',
    desc: 'Customer orders on account or paid',
    icon: ShoppingCart,
    tone: 'brand',
    href: '/online/orders',
    show: may('orders.read', 'orders'),
  },
  neworder: {
    key: 'neworder',
    label: 'New order',
    desc: 'Sell to a customer on account or paid',
    icon: FilePlus,
    tone: 'brand',
    href: '/online/order-new',
    show: may(ORDERING, 'orders'),
  },
  payments: {
    key: 'payments',
    label: 'Payments',
    desc: 'Collections received from customers',
    icon: CircleDollarSign,
    tone: 'success',
    href: '/online/payments',
    show: (user) => may('payments.read', hasInvoices() ? 'invoices' : 'orders')(user),
  },
  creditnotes: {
    key: 'creditnotes',
    label: 'Credit Notes',
    desc: 'Customer credits from returns',
    icon: FileText,
    tone: 'info',
    show: always,
  },
  reports: {
    key: 'reports',
    label: 'Reports',
    desc: 'Sales, expenses, receivables, inventory',
    icon: ChartColumn,
    tone: 'brand',
    href: '/online/reports',
    show: may('reports.read'),
  },
  customers: {
    key: 'customers',
    label: 'Customers',
    desc: 'Accounts, credit terms and balances',
    icon: Users,
    tone: 'info',
    href: '/online/customers',
    show: may('customers.read', 'customers'),
  },
  approvals: {
    key: 'approvals',
    label: 'Approvals',
    desc: 'Requests waiting on your decision',
    icon: ClipboardCheck,
    tone: 'warning',
    href: '/online/approvals',
    show: canSeeApprovals,
  },
  branches: {
    key: 'branches',
    label: 'Branches',
    desc: 'Locations, warehouses and terminals',
    icon: MapPin,
    tone: 'info',
    href: '/online/branches',
    show: (user) => hasBranches() && may('branches.read')(user),
  },
  paymentmethods: {
    key: 'paymentmethods',
    label: 'Payment Methods',
    desc: 'Tenders accepted at the register',
    icon: CreditCard,
    tone: 'success',
    href: '/online/payment-methods',
    show: may('payments.read'),
    readers: ['settings.manage'],
  },
  pricelevels: {
    key: 'pricelevels',
    label: 'Price Levels',
    desc: 'Retail, wholesale and custom tiers',
    icon: Tag,
    tone: 'brand',
    href: '/online/price-levels',
    show: may('pricing.read', 'price_levels'),
  },
  discounttypes: {
    key: 'discounttypes',
    label: 'Discount Types',
    desc: 'Statutory and promotional discounts',
    icon: Tag,
    tone: 'warning',
    href: '/online/discount-types',
    show: may('settings.manage'),
  },
  units: {
    key: 'units',
    label: 'Units of Measure',
    desc: 'Base and pack units for selling',
    icon: Ruler,
    tone: 'muted',
    href: '/online/units',
    show: may('settings.manage'),
  },
  bankaccounts: {
    key: 'bankaccounts',
    label: 'Bank Accounts',
    desc: 'Deposit accounts for cash and checks',
    icon: Landmark,
    tone: 'info',
    href: '/online/bank-accounts',
    show: may('bank_accounts.view'),
  },
  users: {
    key: 'users',
    label: 'Users',
    desc: 'Staff accounts, invitations and POS PINs',
    icon: Users,
    tone: 'info',
    href: '/online/users',
    show: may('users.read'),
  },
  roles: {
    key: 'roles',
    label: 'Roles',
    desc: 'What each role can see and do',
    icon: KeyRound,
    tone: 'brand',
    href: '/online/roles',
    show: (user) => may('roles.read')(user) && may('users.read')(user),
    readers: ['users.read'],
  },
  settings: {
    key: 'settings',
    label: 'Settings',
    desc: 'Your business and this device',
    icon: Settings,
    tone: 'muted',
    href: '/online/settings',
    show: always,
  },
} as const satisfies Record<string, ShellModule>;

export type ModuleKey = keyof typeof TABLE;

export const MODULES: Readonly<Record<ModuleKey, ShellModule>> = TABLE;
