/*
 * Fetches customers and maps the API's loosely typed records to two shapes: a summary for lists
 * and orders, and an account for the customer's own page. Both mappers build on the same shared
 * fields, so name, phone, balance and flags follow one set of rules wherever they appear. Missing
 * values become null or a default here, which spares callers from checking the raw reply. The
 * small helpers for names, addresses and credit work on their own, without a request.
 */
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { recordOf } from '@/client/http/recordOf';
import type { Pesos } from '@/rules/money';
import type { CustomerAddress, CustomerDetail, CustomerRecord, CustomerRef } from '@/rules/records/CustomerRecord';
import { bool, nameOf, num, numOrNull, pageOf, record, rows, str, text, type Page, type Untrusted } from '@/rules/wire';

/** A customer as lists and pickers show it. */
export interface CustomerSummary {
  id: string;
  customerNo: string | null;
  name: string;
  phone: string | null;
  email: string | null;
  /** Null without a limit. */
  creditLimit: Pesos | null;
  balance: Pesos;
  availableCredit: Pesos | null;
  daysPastDue: number | null;
  paymentTerms: string | null;
  accountStatus: string | null;
  isActive: boolean;
  isBlocked: boolean;
  creditHold: boolean;
  preferredPriceLevelId: string | null;
}

/** A customer as their own page shows them. */
export interface CustomerAccount {
  id: string;
  customerNo: string | null;
  name: string;
  type: string | null;
  phone: string | null;
  email: string | null;
  tin: string | null;
  fdaLicense: string | null;
  notes: string | null;
  priceLevel: string | null;
  terms: string | null;
  isActive: boolean;
  isBlocked: boolean;
  /**
   * The server's own status if it sends one, or else one derived from the two flags above.
   */
  status: string;
  creditHold: boolean;
  balance: Pesos;
  /** 0 without a limit. */
  creditLimit: Pesos;
  availableCredit: Pesos | null;
  loyaltyPoints: number | null;
  /** By days past due; `current` goes up to 30. */
  aging: { current: Pesos; d31: Pesos; d61: Pesos; d91: Pesos } | null;
  addresses: AddressLines[];
  /** Where papers go to, in one line; empty for none. */
  address: string;
}

export interface AddressLines {
  id: string;
  type: string;
  isDefault: boolean;
  lines: string[];
}

export async function fetchCustomers(page: number, search: string): Promise<Page<CustomerSummary>> {
  // An empty search becomes undefined, which axios leaves out of the query.
  const params = { page, per_page: 25, search: search || undefined };
  return pageOf((await api.get<unknown>(EP.CUSTOMERS.LIST, { params })).data, mapCustomer);
}

/** What an order needs to know of its customer. */
export async function fetchCustomer(id: string): Promise<CustomerSummary> {
  // Unwraps the reply first, because mapCustomer expects a bare record, as in the rows of a list.
  // mapCustomerDetail does its own unwrapping and takes the whole reply.
  return mapCustomer(recordOf((await api.get<unknown>(EP.CUSTOMERS.ONE(id))).data));
}

export async function fetchCustomerDetail(id: string): Promise<CustomerAccount> {
  return mapCustomerDetail((await api.get<unknown>(EP.CUSTOMERS.ONE(id))).data);
}

export async function deleteCustomer(id: string): Promise<void> {
  await api.delete(EP.CUSTOMERS.ONE(id));
}

/** The company's name, or else the person's. */
export function customerName(wire: unknown): string {
  const customer = record<CustomerRef>(wire);
  // Missing parts are dropped before joining, so a first name alone gets no trailing space.
  const person = [str(customer.first_name), str(customer.last_name)].filter((name) => name !== null).join(' ');
  // Joining no names gives an empty string, not null, so the last fallback needs || where the
  // company name needs ??.
  return str(customer.company_name) ?? (person || 'Customer');
}

/** Where a customer's papers and goods go to, in one line. */
export function addressLine(wire: unknown): string {
  const addresses = rows<CustomerAddress>(wire);
  // The first address marked as default wins, then the first in the list. With no addresses, the
  // empty object leads to an empty line instead of an error.
  const address = addresses.find(({ is_default: chosen }) => bool(chosen, false)) ?? addresses[0] ?? {};
  const parts = [address.address_line1, address.address_line2, address.city, address.state];
  // An empty array makes flatMap drop a missing part, so no stray commas appear: a street and a
  // city alone give '12 Rizal Street, Marikina'. Postal code and country are not part of this
  // line.
  return parts.flatMap((part) => str(part)?.trim() ?? []).join(', ');
}

/** How much more a customer may owe, or null without a limit. */
export function creditLeft({
  availableCredit,
  creditLimit,
  balance,
}: Pick<CustomerSummary, 'availableCredit' | 'creditLimit' | 'balance'>): number | null {
  // The server's figure wins even when it is 0. Otherwise a limit of 1000 with 300 owed leaves
  // 700, and with 1200 owed it leaves 0, never a negative amount.
  return availableCredit ?? (creditLimit === null ? null : Math.max(0, creditLimit - balance));
}

/** Why a customer can't order, or null. */
export function orderBlockLabel({
  isBlocked,
  creditHold,
}: Pick<CustomerSummary, 'isBlocked' | 'creditHold'>): string | null {
  // Checked first, so a customer who is both blocked and on hold is shown as blocked.
  if (isBlocked) return 'Blocked — orders not allowed';
  return creditHold ? 'On credit hold — orders blocked' : null;
}

export function mapCustomer(wire: unknown): CustomerSummary {
  const customer = record<CustomerDetail>(wire);
  // A limit of 0 means no limit and becomes null. creditLeft depends on this: it would take a 0 to
  // mean that nothing more may be owed.
  const limit = num(customer.credit_limit);
  return {
    ...sharedFields(customer),
    creditLimit: limit > 0 ? limit : null,
    daysPastDue: numOrNull(customer.days_past_due),
    paymentTerms: str(customer.payment_terms),
    accountStatus: str(customer.account_status),
    preferredPriceLevelId: str(customer.preferred_price_level_id),
  };
}

export function mapCustomerDetail(reply: unknown): CustomerAccount {
  const customer = recordOf<CustomerDetail>(reply);
  const shared = sharedFields(customer);
  // Turns undefined into null as well, so a page can tell an unknown aging from one whose amounts
  // are all zero.
  const aging = customer.aging ?? null;
  return {
    ...shared,
    type: str(customer.type),
    tin: str(customer.tin) ?? str(customer.tax_id),
    fdaLicense: str(customer.fda_license_no),
    notes: str(customer.notes),
    priceLevel: nameOf(customer.preferred_price_level),
    terms: str(customer.payment_terms),
    status: str(customer.account_status) ?? statusOf(shared),
    creditLimit: num(customer.credit_limit),
    loyaltyPoints: numOrNull(customer.loyalty_points_balance),
    aging: aging === null ? null : mapAging(record(aging)),
    addresses: rows(customer.addresses).map(mapAddress),
    address: addressLine(customer.addresses),
  };
}

/**
 * The mobile number goes before the phone, and the outstanding balance before the current one. A
 * customer counts as active unless the record says otherwise, but as blocked only if it says so. A
 * hold may arrive as true, 1 or '1', which is why it is tested in two ways.
 */
function sharedFields(customer: Untrusted<CustomerRecord>) {
  return {
    id: text(customer.id),
    customerNo: str(customer.customer_no),
    name: customerName(customer),
    phone: str(customer.mobile) ?? str(customer.phone),
    email: str(customer.email),
    balance: num(customer.outstanding_balance ?? customer.current_balance),
    availableCredit: numOrNull(customer.available_credit),
    isActive: bool(customer.is_active, true),
    isBlocked: bool(customer.is_blocked, false),
    creditHold: customer.credit_hold === true || num(customer.credit_hold) > 0,
  };
}

/**
 * Blocked outranks inactive. A credit hold has no part in this: a customer on hold without a
 * status from the server is still 'active', and the hold shows only in its own flag.
 */
function statusOf({ isActive, isBlocked }: Pick<CustomerAccount, 'isActive' | 'isBlocked'>): string {
  if (isBlocked) return 'blocked';
  return isActive ? 'active' : 'inactive';
}

function mapAging(aging: Untrusted<CustomerDetail['aging']>) {
  return { current: num(aging.current), d31: num(aging.days_31), d61: num(aging.days_61), d91: num(aging.days_91) };
}

/**
 * An address without an id is named after its place, such as 'address 0', so that the ids within
 * one list stay distinct.
 */
function mapAddress(address: Untrusted<CustomerAddress>, index: number): AddressLines {
  // City, state and postal code share one line, as in 'Cebu, 6000'.
  const town = [str(address.city), str(address.state), str(address.postal_code)].filter((part) => part !== null);
  // With no town parts, the join gives an empty string, which the filter for null below would let
  // through as a blank line; hence the null here.
  const lines = [str(address.address_line1), str(address.address_line2), town.join(', ') || null, str(address.country)];
  return {
    id: text(address.id) || `address ${index}`,
    type: str(address.type) ?? 'Address',
    isDefault: bool(address.is_default, false),
    lines: lines.filter((line) => line !== null),
  };
}
