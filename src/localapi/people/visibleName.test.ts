import { expect, test } from 'vitest';

import { visibleName } from './visibleName';

test.each([
  'Niña  Santos',
  ' Niña\u00A0\u2800 Santos\u3164',
  'Ni\u00ADña San\u200Btos',
  '\u202ANiña\tSantos\u202C',
  'Nin\u0303a Santos',
  'Niña 𝖲𝖺𝗇𝗍𝗈𝗌',
])('%j reads "Niña Santos"', (name) => expect(visibleName(name)).toBe('Niña Santos'));
