import Boxes from 'lucide-react-native/icons/boxes';
import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign';
import LayoutDashboard from 'lucide-react-native/icons/layout-dashboard';
import Monitor from 'lucide-react-native/icons/monitor';
import Package from 'lucide-react-native/icons/package';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import UserRound from 'lucide-react-native/icons/user-round';

import type { IconType } from '@/kit/IconType';

import type { ModuleKey } from './modules';

/** Several modules under one heading that can be folded. */
export interface ShellAccordion {
  key: string;
  label: string;
  icon: IconType;
  summary: string;
  items: readonly ModuleKey[];
}

/** One of the phone's bottom tabs, with its hub. */
export interface ShellGroup {
  id: string;
  label: string;
  icon: IconType;
  desc?: string;
  items: readonly ModuleKey[];
  acc?: readonly ShellAccordion[];
  /** The accordions come before the items. */
  accFirst?: boolean;
  /** What follows the accordions. */
  after?: readonly ModuleKey[];
}

export interface SidebarSection {
  label: string;
  rows: readonly (ModuleKey | ShellAccordion)[];
}

const PRODUCTS: ShellAccordion = {
  key: 'products',
  label: 'Products',
  icon: Package,
  summary: 'categories, branch catalog, price list',
  items: ['products', 'categories', 'branchcatalog', 'pricelist'],
};

const POS: ShellAccordion = {
  key: 'pos',
  label: 'Point of Sale',
  icon: Monitor,
  summary: 'terminal, sessions, tills',
  items: ['pos', 'sessions', 'terminals'],
};

const ADMIN: ShellAccordion = {
  key: 'admin',
  label: 'Administration',
  icon: ShieldCheck,
  summary: 'branches, users, roles, payments, pricing',
  items: ['branches', 'users', 'roles', 'paymentmethods', 'pricelevels', 'discounttypes', 'units', 'bankaccounts'],
};

const RECEIVABLES: ShellAccordion = {
  key: 'ar',
  label: 'Accounts Receivable',
  icon: CircleDollarSign,
  summary: 'customers, orders, invoices, payments',
  items: ['customers', 'orders', 'invoices', 'payments', 'creditnotes'],
};

const INVENTORY: ShellAccordion = {
  key: 'inventory',
  label: 'Inventory',
  icon: Boxes,
  summary: 'stock, receiving, movements',
  items: ['stock', 'receipts', 'adjustments', 'movements', 'expiry', 'suppliers', 'distribution'],
};

export const GROUPS: readonly ShellGroup[] = [
  { id: 'dashboard', label: 'Dashboard', icon: LayoutDashboard, items: [] },
  {
    id: 'inventory',
    label: 'Inventory',
    icon: Boxes,
    desc: 'Products, stock levels and every stock-related function.',
    items: INVENTORY.items,
    acc: [PRODUCTS],
    accFirst: true,
  },
  {
    id: 'register',
    label: 'Register',
    icon: Monitor,
    desc: 'Ring sales, review transactions and manage tills.',
    items: ['transactions', 'returns'],
    acc: [POS],
  },
  {
    id: 'finance',
    label: 'Finance',
    icon: CircleDollarSign,
    desc: 'Money in and money out, plus reporting.',
    items: ['expenses', 'invoices', 'orders', 'payments', 'creditnotes', 'reports'],
  },
  {
    id: 'manage',
    label: 'Manage',
    icon: UserRound,
    desc: 'Customers, approvals and administration.',
    items: ['customers', 'approvals'],
    acc: [ADMIN],
    after: ['settings'],
  },
];

export const SIDEBAR: readonly SidebarSection[] = [
  { label: 'Manage', rows: [RECEIVABLES, 'transactions', 'approvals', 'returns', PRODUCTS, INVENTORY, POS, ADMIN] },
  { label: 'Finance', rows: ['expenses', 'reports'] },
];
