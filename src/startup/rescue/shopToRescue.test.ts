import { expect, test } from 'vitest';

import { LostShopError, shopToRescue } from './shopToRescue';

test.each([
  ['Database quorvel-mirelund.db cannot be unlocked with the stored key.', 'damaged'],
  ['database disk image is malformed', 'damaged'],
  ['file is not a database', 'damaged'],
  ['database or disk is full', null],
  ['The app is already open in another tab.', null],
  ['Part of the app did not load. Check the connection and try again.', null],
  ['The data on this device was saved by a newer app version (schema 22 > 21). Update the app first.', null],
])('“%s” leaves the shop %s', (message, shop) => {
  expect(shopToRescue(new Error(message))).toBe(shop);
});

test('a shop that is gone is another matter', () => {
  expect(shopToRescue(new LostShopError())).toBe('lost');
});
