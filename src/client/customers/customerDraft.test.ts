/*
 * Saves and reloads customers against a shop opened anew for each test, to pin down what a save
 * may and may not overwrite. Most cases open a draft, save it along with the copy that was opened,
 * and read the customer again. Interceptors on the shop's API stand for lost answers and refused
 * requests, and have to be ejected before the save that should succeed. The last two tests need no
 * saved customer and check the mapping by itself.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';

import { dice } from '@/testing/dice';
import { LOST, refused } from '@/testing/failures';
import { openShop, type Shop } from '@/testing/shop';
import { workTogether, type Form } from '@/testing/workTogether';

import {
  customerBody,
  draftFromApi,
  fetchCustomerDraft,
  nameDraft,
  NEW_ADDRESS,
  saveCustomer,
  type CustomerDraft,
} from './customerDraft';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

/** With a value in every field, so that one which isn't stored is missed. */
const ANA: CustomerDraft = {
  type: 'individual',
  ...nameDraft('  Ana  dela Cruz '),
  companyName: 'left over',
  email: ' ana@shop.example ',
  phone: '(02) 8123 4567',
  mobile: '0917 123 4567',
  tin: '123-456-789-000',
  fdaLicenseNo: 'LTO-1',
  creditLimit: '1,500.50',
  preferredPriceLevelId: 'pl_wholesale',
  ownLevel: null,
  notes: 'Pays on Fridays',
  addresses: [
    { ...NEW_ADDRESS, line1: '12 Rizal Street ', city: 'Marikina', isDefault: true },
    { ...NEW_ADDRESS, type: 'shipping', line1: 'Public Market', postalCode: '1801' },
  ],
};

// Individuals are sent without a company name, so 'left over' comes back empty. The limit typed as
// '1,500.50' is stored as a number and returns as '1500.5'.
test('a customer comes back to the form as they were saved, and a change keeps what was left blank', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const saved = await fetchCustomerDraft(id);
  expect(saved).toEqual({
    ...ANA,
    id,
    firstName: 'Ana',
    lastName: 'dela Cruz',
    companyName: '',
    email: 'ana@shop.example',
    creditLimit: '1500.5',
    ownLevel: { id: 'pl_wholesale', label: 'Wholesale' },
    addresses: [
      { ...ANA.addresses[0], id: expect.any(String), line1: '12 Rizal Street' },
      { ...ANA.addresses[1], id: expect.any(String) },
    ],
  });

  // Changing the type clears the stored first name. The blank limit isn't sent for a customer with
  // an id, so 1500.5 stays, while the empty address list removes both addresses.
  expect(
    await saveCustomer({ ...saved, type: 'company', companyName: 'Ana & Co', creditLimit: '', addresses: [] }, ''),
  ).toBe(id);
  expect(await fetchCustomerDraft(id)).toMatchObject({
    type: 'company',
    firstName: '',
    companyName: 'Ana & Co',
    creditLimit: '1500.5',
    addresses: [],
  });
});

test('a change sets nothing back that somebody else has changed since', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const opened = await fetchCustomerDraft(id);
  // Both saves start from the same opened copy. The second draft still holds the limit 1500.5, but
  // only its phone differs from that copy, so the 9000 saved in between has to survive.
  await saveCustomer({ ...opened, creditLimit: '9000', opened }, '');
  await saveCustomer({ ...opened, phone: '', opened }, '');
  expect(await fetchCustomerDraft(id)).toMatchObject({ creditLimit: '9000', phone: '' });
});

/** Saves a new phone number and address, but the answer gets lost. */
async function loseAnswer(opened: CustomerDraft) {
  const tried = { phone: '1', addresses: [...opened.addresses, { ...NEW_ADDRESS, line1: 'Pier ' }] };
  const loseAnswers = shop.api.interceptors.response.use((reply) =>
    reply.config.method === 'put' ? Promise.reject(LOST) : reply,
  );
  await expect(saveCustomer({ ...opened, ...tried, opened }, '')).rejects.toBe(LOST);
  shop.api.interceptors.response.eject(loseAnswers);
  return tried;
}

// The form never learned the id of the new address, so it sends 'Pier ' without one a second time.
// The shop must end with three addresses, not four.
test('an address that got no answer is added once', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const opened = await fetchCustomerDraft(id);
  const tried = await loseAnswer(opened);
  await saveCustomer({ ...opened, ...tried, notes: '', opened }, '');
  expect(await fetchCustomerDraft(id)).toMatchObject({ notes: '', addresses: [{}, {}, { line1: 'Pier' }] });
});

test('an address typed like an old one is a new one', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const opened = await fetchCustomerDraft(id);
  const [home, market] = opened.addresses;
  // A copy of the market address without its id, while the original keeps its id and gets a new
  // first line. Matching addresses by their text or their place in the list would mix the two up.
  const again = { ...market!, id: undefined };
  const moved = { ...market!, line1: 'New Market' };
  await saveCustomer({ ...opened, addresses: [again, home!, moved], opened }, '');
  const { addresses } = await fetchCustomerDraft(id);
  // Sorted, because the order in which addresses come back isn't what is tested here.
  expect(addresses.map(({ line1 }) => line1).sort()).toEqual(['12 Rizal Street', 'New Market', 'Public Market']);
  expect(new Set(addresses.map((address) => address.id)).size).toBe(3);
});

/** The addresses of a customer on one person's screen. */
function addressForm(customer: string): Form {
  // Holds what is typed and what was loaded; open replaces both. A save changes neither, so a
  // second save without reopening still compares with the old copy.
  let [draft, opened] = [ANA, ANA];
  return {
    open: async () => {
      draft = opened = await fetchCustomerDraft(customer);
    },
    items: () => draft.addresses.map(({ id, line1 }) => ({ id, text: line1 })),
    put: (at, text) => {
      // No text removes the address at that place, and a place past the end starts from a blank
      // address. After open, draft and opened share one array, so toSpliced has to make a copy
      // here: a change in place would alter opened too.
      const changed = text === null ? [] : [{ ...(draft.addresses[at] ?? NEW_ADDRESS), line1: text }];
      draft = { ...draft, addresses: draft.addresses.toSpliced(at, 1, ...changed) };
    },
    save: async () => {
      await saveCustomer({ ...draft, opened }, '');
      return true;
    },
  };
}

test('whatever people type and whichever answers get lost, no address vanishes, doubles or comes back', async () => {
  // The game's number goes to the dice and also serves as last name and key, so each game creates
  // a customer of its own.
  for (let game = 1; game <= 60; game += 1) {
    const id = await saveCustomer({ ...ANA, lastName: String(game), addresses: [] }, `${game}`);
    const list = async () =>
      (await fetchCustomerDraft(id)).addresses.map((each) => ({ id: each.id, text: each.line1 }));
    // Every third game has one person working alone, which makes 20 of the 60; in the other 40,
    // two forms edit the same customer.
    const forms = game % 3 === 0 ? [addressForm(id)] : [addressForm(id), addressForm(id)];
    await workTogether(dice(game), forms, list);
  }
});

// The lost put has stored phone '1' and a third address. The refused email in between must not
// hide that there is still something to undo.
test('a change that got no answer can be taken back', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const opened = await fetchCustomerDraft(id);
  const tried = await loseAnswer(opened);
  await expect(saveCustomer({ ...opened, ...tried, email: 'ana@', opened }, '')).rejects.toThrow();
  // This draft equals the opened copy, so a comparison of those two alone would find nothing to
  // send and leave the lost change in place.
  await saveCustomer({ ...opened, opened }, '');
  expect(await fetchCustomerDraft(id)).toEqual(opened);
});

test('a refused change that was taken back sets nothing back either', async () => {
  const id = await saveCustomer(ANA, 'ana');
  const opened = await fetchCustomerDraft(id);
  // Rejects before the request goes out, so unlike a lost answer, nothing is stored.
  const refuse = shop.api.interceptors.request.use((request) =>
    request.method === 'put' ? Promise.reject(refused(422)) : request,
  );
  await expect(saveCustomer({ ...opened, creditLimit: '1', opened }, '')).rejects.toThrow('failed');
  shop.api.interceptors.request.eject(refuse);
  // Goes past saveCustomer, as a change from another person's screen would. The next save must
  // send neither the refused limit of 1 nor the opened 1500.5.
  await shop.api.put(`/customers/${id}`, { credit_limit: 9000 });
  await saveCustomer({ ...opened, phone: '', opened }, '');
  expect(await fetchCustomerDraft(id)).toMatchObject({ creditLimit: '9000', phone: '' });
});

// Blank means 1000 for a new customer, but for a known one the key is left out of the body. A
// typed 0 is a real limit and must not fall back to 1000.
test.each([
  ['a new one without a limit', { creditLimit: '' }, 1000],
  ['a new one with none', { creditLimit: '0' }, 0],
  ['a known one without a limit', { id: 'ana', creditLimit: ' ' }, undefined],
])('the credit limit of %s', (_, change, limit) => {
  expect(customerBody({ ...ANA, ...change }).credit_limit).toBe(limit);
});

// The level's name comes from the customer's own record, so no list of levels is needed to show it
// or to send its id back.
test('a wholesale customer keeps their level even if the levels can’t be read', () => {
  const wire = { preferred_price_level_id: 'whs', preferred_price_level: { id: 'whs', name: 'Wholesale' } };
  // A numeric id becomes text, tax_id fills the missing tin, the unknown address type turns into
  // 'other', and is_default 1 reads as true.
  const draft = draftFromApi({ data: { id: 7, tax_id: '1', addresses: [{ type: 'home', is_default: 1 }], ...wire } });
  expect(draft).toMatchObject({
    id: '7',
    tin: '1',
    creditLimit: '',
    ownLevel: { id: 'whs', label: 'Wholesale' },
    addresses: [{ type: 'other', line1: '', isDefault: true }],
  });
  expect(customerBody(draft).preferred_price_level_id).toBe('whs');
});
