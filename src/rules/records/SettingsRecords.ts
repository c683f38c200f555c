/*
 * Describes the payment methods, bank accounts and branches that the settings work with, as plain
 * data without logic.
 */
import type { PaymentMethodType } from '@/rules/paymentMethodTypes';

export interface PaymentMethodRecord {
  id: string;
  name: string;
  /**
   * Limited to a fixed set, so code can branch on it, which the free text of `name` doesn't allow.
   */
  type: PaymentMethodType;
  is_active: boolean;
  is_system: boolean;
  sort_order: number;
}

/**
 * When filtering by branch, keep the rows with a null `branch_id` too, or the shared accounts
 * disappear.
 */
export interface BankAccountRecord {
  id: string;
  /** Null for an account that all branches share. */
  branch_id: string | null;
  bank_name: string;
  account_name: string;
  account_number_masked: string | null;
  notes: string | null;
  sort_order: number;
  is_active: boolean;
}

/** Only a server has several. */
export interface BranchRecord {
  id: string;
  name: string;
  code: string | null;
  address_line1: string | null;
  address_line2: string | null;
  city: string | null;
  state: string | null;
  country: string | null;
  postal_code: string | null;
  doh_certificate_no: string | null;
  health_region: string | null;
  phic_accreditation_no: string | null;
  phone: string | null;
  email: string | null;
  is_main: boolean;
  is_active: boolean;
  users_count: number;
}
