import type { BadgeTone } from './toneTables';

/** One record as the detail drawer shows it. Its values are texts that the screen has formatted. */
export interface DrawerModel {
  title: string;
  /** The document's number. */
  ref?: string;
  date?: string;
  createdBy?: string;
  badges: readonly DrawerBadge[];
  loading?: boolean;
  /** Why the record couldn't be read. */
  error?: unknown;
  customer?: string;
  /** Shown below the customer. */
  branch?: string;
  itemsTitle?: string;
  /** Shown instead of items. Without it, an empty block of items isn't drawn. */
  itemsEmpty?: string;
  items: readonly DrawerItem[];
  totals: readonly DrawerTotal[];
  sections?: readonly DrawerSection[];
  note?: { text: string; tone: 'red' | 'amber' };
  actions?: readonly DrawerAction[];
}

export interface DrawerBadge {
  /** Unique within a record. */
  label: string;
  tone: BadgeTone;
}

export interface DrawerItem {
  key: string;
  name: string;
  batch?: string;
  qtyPrice?: string;
  total: string;
  sub?: string;
  onPress?: () => void;
}

/** Lines may share a label, as two cash payments do. */
export interface DrawerTotal {
  k: string;
  v: string;
  big?: boolean;
  small?: boolean;
  /** Draws a line above it. */
  divider?: boolean;
  tone?: 'danger' | 'ok' | 'warn';
}

export interface DrawerSection {
  title?: string;
  rows: readonly { k: string; v: string; mono?: boolean }[];
}

export interface DrawerAction {
  key: string;
  label: string;
  variant: 'primary' | 'danger' | 'outline';
  disabled?: boolean;
  loading?: boolean;
  onPress: () => void;
}
