import { afterEach, expect, test } from 'vitest';

import { amountInWords } from './amountInWords';
import { applyDisplayPrefs } from './displayPrefs';

afterEach(() => applyDisplayPrefs());

test.each([
  [0, 'Zero pesos only'],
  [1, 'Zero pesos and 1 cent only'],
  [101, 'One peso and 1 cent only'],
  [11_500, 'One hundred fifteen pesos only'],
  [150_050, 'One thousand five hundred pesos and 50 cents only'],
  [2_100_000, 'Twenty-one thousand pesos only'],
  [100_000_001, 'One million pesos and 1 cent only'],
  [1_000_000_000_000, 'Ten billion pesos only'],
])('%d centavos: %s', (centavos, words) => {
  expect(amountInWords(centavos)).toBe(words);
});

test.each([
  ['USD', 12_000, 'One hundred twenty dollars only'],
  ['SGD', 150, 'One dollar and 50 cents only'],
  ['EUR', 12_000, 'One hundred twenty EUR only'],
])('a shop that counts in %s', (currency, amount, words) => {
  applyDisplayPrefs({ currency });
  expect(amountInWords(amount)).toBe(words);
});
