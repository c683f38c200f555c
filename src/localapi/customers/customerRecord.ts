import { pesos } from '@/rules/money';
import { TERMS, USUAL_TERMS } from '@/rules/paymentTerms';
import { parseJsonList } from '@/rules/jsonObject';
import type { CustomerAddress, CustomerRecord, CustomerRef } from '@/rules/records/CustomerRecord';

import type { CustomerRefRow, CustomerRow } from './customers';

/** Any other stored terms, even "cod", count as 30 days. */
export function termsOf(stored: unknown): string {
  return TERMS.find((terms) => terms === stored) ?? USUAL_TERMS;
}

/** The first word is the first name. Null if the name is empty. */
export function personRaw(name: string | null | undefined): { first_name: string; last_name: string } | null {
  if (!name) return null;
  const [first = '', ...rest] = name.trim().split(/\s+/);
  return { first_name: first, last_name: rest.join(' ') };
}

export function customerRef(customer: CustomerRefRow): CustomerRef {
  const isCompany = customer.type === 'company';
  const person = personRaw(customer.name);
  const { price_level_id: levelId } = customer;
  return {
    id: customer.id,
    customer_no: customer.customer_no,
    type: isCompany ? 'company' : 'individual',
    first_name: isCompany ? null : (customer.first_name ?? person?.first_name ?? ''),
    last_name: isCompany ? null : (customer.last_name ?? person?.last_name ?? ''),
    company_name: isCompany ? (customer.company_name ?? customer.name) : null,
    email: customer.email,
    phone: customer.phone,
    mobile: customer.mobile,
    payment_terms: termsOf(customer.payment_terms),
    preferred_price_level_id: levelId,
    preferred_price_level: levelId === null ? null : { id: levelId, name: customer.price_level_name },
    addresses: addressesOf(customer),
  };
}

/** The customer of a document that was read with `customerJsonSql`. */
export function customerRefFrom(json: string | null): CustomerRef | null {
  return json === null ? null : customerRef(JSON.parse(json));
}

export function customerRaw(customer: CustomerRow): CustomerRecord {
  const { credit_limit: limit, current_balance: balance } = customer;
  return {
    ...customerRef(customer),
    tin: customer.tin,
    fda_license_no: customer.fda_license_no,
    notes: customer.notes,
    credit_limit: limit === null ? null : pesos(limit),
    current_balance: pesos(balance),
    outstanding_balance: pesos(balance),
    available_credit: limit !== null && limit > 0 ? pesos(Math.max(0, limit - balance)) : null,
    credit_hold: customer.credit_hold === 1,
    credit_hold_reason: customer.credit_hold_reason,
    is_active: customer.is_active === 1,
    is_blocked: false,
    account_status: accountStatus(customer),
  };
}

/** Customers from before there were lists of addresses have a single text. */
export function addressesOf({ addresses, address }: CustomerRefRow): CustomerAddress[] {
  const list = parseJsonList(addresses);
  if (list !== null) return list as CustomerAddress[];
  if (!address) return [];
  const empty = { address_line2: null, city: null, state: null, postal_code: null, country: null };
  return [{ id: 'primary', type: 'billing', address_line1: address, ...empty, is_default: true }];
}

function accountStatus({ is_active, credit_hold }: CustomerRow): CustomerRecord['account_status'] {
  if (is_active !== 1) return 'inactive';
  return credit_hold === 1 ? 'on_hold' : 'active';
}
