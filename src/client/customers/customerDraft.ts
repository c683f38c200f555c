/*
 * Converts a customer between the API's record and the text fields of a form, and saves the form.
 * Loading turns missing values into empty strings, and building the body turns empty strings into
 * null, so the two directions mirror each other. Saving goes through one saver, which gets both
 * endpoints, the body builder and a way to read the stored customer again. Whether a draft or an
 * address has an id decides if it counts as new.
 */
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf, type Edited } from '@/client/http/putChanges';
import { recordOf } from '@/client/http/recordOf';
import { amountOf } from '@/rules/amountOf';
import type { CustomerAddress, CustomerRecord } from '@/rules/records/CustomerRecord';
import { bool, nameOf, rows, text, type Untrusted } from '@/rules/wire';

/** A customer as their form holds them. */
export interface CustomerDraft {
  /** Undefined for a new customer. */
  id?: string;
  type: 'individual' | 'company';
  /** What was typed for the other type of customer is kept, but not sent. */
  firstName: string;
  lastName: string;
  companyName: string;
  email: string;
  phone: string;
  mobile: string;
  tin: string;
  fdaLicenseNo: string;
  /** If left blank, a new customer gets the usual limit, and others keep theirs. */
  creditLimit: string;
  preferredPriceLevelId: string;
  /** The customer's current level: not everybody may read the others. */
  ownLevel: { id: string; label: string } | null;
  notes: string;
  addresses: readonly AddressDraft[];
}

export interface AddressDraft {
  /** Undefined for a new address. */
  id?: string;
  type: 'billing' | 'shipping' | 'other';
  line1: string;
  line2: string;
  city: string;
  state: string;
  postalCode: string;
  country: string;
  isDefault: boolean;
}

/** In pesos. */
export const USUAL_CREDIT_LIMIT = 1000;

export const NEW_CUSTOMER: CustomerDraft = {
  type: 'individual',
  firstName: '',
  lastName: '',
  companyName: '',
  email: '',
  phone: '',
  mobile: '',
  tin: '',
  fdaLicenseNo: '',
  creditLimit: String(USUAL_CREDIT_LIMIT),
  preferredPriceLevelId: '',
  ownLevel: null,
  notes: '',
  addresses: [],
};

export const NEW_ADDRESS: AddressDraft = {
  type: 'billing',
  line1: '',
  line2: '',
  city: '',
  state: '',
  postalCode: '',
  country: 'Philippines',
  isDefault: false,
};

/** The first word of a typed name is the first name. */
export function nameDraft(name: string): Pick<CustomerDraft, 'firstName' | 'lastName'> {
  // '  Ana  dela Cruz ' gives 'Ana' and 'dela Cruz'. Without the trim, leading spaces would make
  // the first name empty. A single word leaves the last name empty, and a blank name leaves both
  // empty.
  const [firstName = '', ...rest] = name.trim().split(/\s+/);
  return { firstName, lastName: rest.join(' ') };
}

export async function fetchCustomerDraft(id: string): Promise<CustomerDraft> {
  return draftFromApi((await api.get<unknown>(EP.CUSTOMERS.ONE(id))).data);
}

/**
 * Runs when the module loads, before the line that declares customerBody. That works because
 * function declarations are hoisted; as a const it would throw here.
 */
const save = saverOf(EP.CUSTOMERS.LIST, EP.CUSTOMERS.ONE, customerBody, {
  read: ({ id = '' }) => fetchCustomerDraft(id),
  resets: [],
});

/** Returns the customer's id. */
export async function saveCustomer(draft: Edited<CustomerDraft>, key: string): Promise<string> {
  const reply = await save(draft, key);
  // A known customer keeps the id of the draft, so the reply is read only for a new one.
  return draft.id ?? text(recordOf<CustomerRecord>(reply).id);
}

/**
 * Any type other than 'company' becomes an individual, and tax_id is used where tin is empty. A
 * missing limit becomes blank, which customerBody leaves out for a customer with an id, so an
 * unknown limit isn't overwritten.
 */
export function draftFromApi(reply: unknown): CustomerDraft {
  const customer = recordOf<CustomerRecord>(reply);
  // An empty id means no level at all. With an id but no name, the form still gets an entry with a
  // general label, so the level can be shown and kept.
  const levelId = text(customer.preferred_price_level_id);
  return {
    id: text(customer.id),
    type: customer.type === 'company' ? 'company' : 'individual',
    firstName: text(customer.first_name),
    lastName: text(customer.last_name),
    companyName: text(customer.company_name),
    email: text(customer.email),
    phone: text(customer.phone),
    mobile: text(customer.mobile),
    tin: text(customer.tin) || text(customer.tax_id),
    fdaLicenseNo: text(customer.fda_license_no),
    creditLimit: text(customer.credit_limit),
    preferredPriceLevelId: levelId,
    ownLevel:
      levelId === '' ? null : { id: levelId, label: nameOf(customer.preferred_price_level) ?? 'Their own level' },
    notes: text(customer.notes),
    addresses: rows(customer.addresses).map(addressDraft),
  };
}

/**
 * An empty id becomes undefined, the mark of a new address, and a type such as 'home' becomes
 * 'other'.
 */
function addressDraft(address: Untrusted<CustomerAddress>): AddressDraft {
  const { id, type } = address;
  return {
    id: text(id) || undefined,
    type: type === 'billing' || type === 'shipping' ? type : 'other',
    line1: text(address.address_line1),
    line2: text(address.address_line2),
    city: text(address.city),
    state: text(address.state),
    postalCode: text(address.postal_code),
    country: text(address.country),
    isDefault: bool(address.is_default, false),
  };
}

/** An emptied field clears the stored value. */
export function customerBody(draft: CustomerDraft) {
  const isCompany = draft.type === 'company';
  // Only an amount that can't be read falls back: to 1000 for a new customer, and to null for a
  // known one, which drops the key from the body. A typed 0 passes through, which is why the check
  // below compares with null.
  const limit = amountOf(draft.creditLimit) ?? (draft.id === undefined ? USUAL_CREDIT_LIMIT : null);
  return {
    type: draft.type,
    first_name: isCompany ? null : orNull(draft.firstName),
    last_name: isCompany ? null : orNull(draft.lastName),
    company_name: isCompany ? orNull(draft.companyName) : null,
    email: orNull(draft.email),
    phone: orNull(draft.phone),
    mobile: orNull(draft.mobile),
    tin: orNull(draft.tin),
    fda_license_no: orNull(draft.fdaLicenseNo),
    ...(limit !== null && { credit_limit: limit }),
    preferred_price_level_id: orNull(draft.preferredPriceLevelId),
    notes: orNull(draft.notes),
    addresses: draft.addresses.map(({ id, ...address }) => ({
      ...(id !== undefined && { id }),
      type: address.type,
      address_line1: address.line1.trim(),
      address_line2: orNull(address.line2),
      city: orNull(address.city),
      state: orNull(address.state),
      postal_code: orNull(address.postalCode),
      country: orNull(address.country),
      is_default: address.isDefault,
    })),
  };
}

/**
 * Spaces alone count as empty. The text '0' is kept, since it is not an empty string.
 */
function orNull(typed: string): string | null {
  return typed.trim() || null;
}
