import type { Pesos } from '@/rules/money';

/** A customer as part of other records. */
export interface CustomerRef {
  id: string;
  customer_no: string | null;
  type: 'individual' | 'company';
  /** Null for a company. */
  first_name: string | null;
  last_name: string | null;
  /** Null for a person. */
  company_name: string | null;
  email: string | null;
  phone: string | null;
  mobile: string | null;
  payment_terms: string;
  preferred_price_level_id: string | null;
  preferred_price_level: { id: string; name: string | null } | null;
  /** As a server may call it. */
  preferredPriceLevel?: { id: string; name: string };
  addresses: CustomerAddress[];
}

export interface CustomerAddress {
  id: string;
  type: string;
  address_line1: string;
  address_line2: string | null;
  city: string | null;
  state: string | null;
  postal_code: string | null;
  country: string | null;
  is_default: boolean;
}

/** A customer as the customer screens receive it. */
export interface CustomerRecord extends CustomerRef {
  tin: string | null;
  /** As a server may call it. */
  tax_id?: string | null;
  fda_license_no: string | null;
  notes: string | null;
  /** Null without a limit. */
  credit_limit: Pesos | null;
  /** What the customer owes; below zero if they have credit on account. */
  current_balance: Pesos;
  outstanding_balance: Pesos;
  /** Null without a limit. */
  available_credit: Pesos | null;
  credit_hold: boolean;
  credit_hold_reason: string | null;
  is_active: boolean;
  is_blocked: false;
  account_status: 'active' | 'inactive' | 'on_hold';
}

/** One customer, with what only their own screen needs. */
export interface CustomerDetail extends CustomerRecord {
  /** The due date of the oldest open order. */
  days_past_due: number;
  loyalty_points_balance: number;
  /** `current` also contains what is up to 30 days past due. */
  aging: { current: Pesos; days_31: Pesos; days_61: Pesos; days_91: Pesos };
}
