import { afterEach, expect, onTestFinished, test } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';

import {
  addPage,
  changeDraft,
  discardDraft,
  EVERY_PAGE,
  forgetSaved,
  forgetSent,
  isDirty,
  isUnsaved,
  lossAt,
  pageInWork,
  placeInSight,
  settleDrafts,
  useUnsaved,
} from './drafts';

const saved = { name: 'Corner Store', tin: '' };

const signIn = (id: string, tenant = 'local') => {
  const user: AuthUser = {
    id,
    first_name: '',
    last_name: '',
    email: '',
    is_tenant_admin: true,
    role: null,
    branches: [],
    tenant: { name: 'Shop' },
    modules: {},
  };
  useTerminalAuth.setState({ user, tenant });
};
const lock = () => useTerminalAuth.setState({ user: null, tenant: null });

afterEach(() => {
  useUnsaved.setState({}, true);
  lock();
  setActiveMode(null);
});

const drafts = () => Object.entries(useUnsaved.getState()).map(([key, { draft }]) => [key, draft]);

test('a draft is laid over the saved record, and counts as clean once the two are equal', () => {
  changeDraft('company', saved, { tin: '123' });
  changeDraft('company', saved, { name: 'New name' });
  expect(drafts()).toEqual([['company', { name: 'New name', tin: '123' }]]);
  changeDraft('company', saved, saved);
  expect(isDirty(useUnsaved.getState().company?.draft, saved)).toBe(false);
  expect(isDirty({ ...saved, more: 1 }, saved)).toBe(true);
  discardDraft('company');
  expect(drafts()).toEqual([]);
});

test('what is typed while a page is saving is compared with what was sent', () => {
  changeDraft('company', saved, { tin: '123' });
  const sent = { ...saved, tin: '123' };
  changeDraft('company', saved, { tin: '' });
  forgetSaved('company', sent);
  expect(useUnsaved.getState().company).toMatchObject({ start: sent, draft: saved });
  forgetSaved('company', saved);
  expect(drafts()).toEqual([]);
});

test('a page asks about what was typed on it and on its sheets, until that is saved or given up', () => {
  const PAGE = '/online/price-levels';
  const unsaved = () => [PAGE, `${PAGE} sheet`, `${PAGE}/new`, EVERY_PAGE].map(isUnsaved);
  changeDraft('printer', saved, { tin: '1' });
  expect(unsaved()).toEqual([false, false, false, false]);
  changeDraft(`${PAGE} sheet`, saved, { tin: '123' });
  expect(unsaved()).toEqual([true, true, false, true]);
  settleDrafts(PAGE);
  expect(unsaved()).toEqual([false, false, false, false]);
  // The next draft starts from what is saved, not from what was given up.
  changeDraft(`${PAGE} sheet`, saved, { name: 'Next' });
  expect(drafts()).toContainEqual([`${PAGE} sheet`, { name: 'Next', tin: '' }]);
});

const open = (place: string, isOnTop = false) => onTestFinished(addPage({ place, isInSight: () => isOnTop }));

test('after a lock, people return to the uppermost page on which they had typed', () => {
  signIn('ana');
  changeDraft('/online/suppliers sheet', saved, { tin: '1' });
  lock();
  expect(pageInWork()).toBeUndefined();
  signIn('ana');
  open('/online/order-new');
  open('/online/products/form');
  open('/online/products', true);
  changeDraft('/online/products/form', saved, { tin: '2' });
  changeDraft('/online/order-new', saved, { tin: '3' });
  expect(placeInSight()).toBe('/online/products');
  lock();
  signIn('ana');
  expect(pageInWork()).toBe('/online/products/form');
  settleDrafts('/online/products/form');
  expect(pageInWork()).toBeUndefined();
  expect(isUnsaved('/online/order-new')).toBe(true);
});

test('the question names what would be lost there, where the form says so', () => {
  const loss = { subtitle: 'Cashier', message: 'You have 2 unsaved changes.' };
  changeDraft('/online/suppliers sheet', saved, { tin: '1' });
  changeDraft('/online/roles/1', saved, { tin: '1' }, { loss });
  expect(['/online/suppliers', '/online/roles/1', EVERY_PAGE].map(lossAt)).toEqual([undefined, loss, loss]);
  settleDrafts('/online/roles/1');
  expect(lossAt(EVERY_PAGE)).toBeUndefined();
});

test.each([
  ['the same user unlocks', () => signIn('ana'), true],
  ['another user unlocks', () => signIn('ben'), false],
  ['the user signs in to another workspace', () => signIn('ana', 'other'), false],
  [
    'the user comes in by the other mode',
    () => {
      setActiveMode('offline');
      signIn('ana');
    },
    false,
  ],
])('after a lock, when %s', (_case, comeIn, kept) => {
  signIn('ana');
  changeDraft('company', saved, { tin: '123' });
  changeDraft('pin', saved, { name: '1234' }, { secret: true });
  lock();
  expect(Object.keys(useUnsaved.getState())).toEqual(['company']);
  comeIn();
  expect('company' in useUnsaved.getState()).toBe(kept);
});

test('people who take turns each find what they left, and where', () => {
  const left = { ana: '/online/order-new', ben: '/online/expenses sheet' };
  for (const [name, place] of Object.entries(left)) {
    signIn(name, 'turns');
    const close = addPage({ place: place.split(' ')[0] ?? '', isInSight: () => true });
    changeDraft(place, saved, { name });
    changeDraft(`${place} pin`, saved, { tin: '1234' }, { secret: true });
    lock();
    close();
  }
  for (const name of ['ana', 'ben', 'ana'] as const) {
    signIn(name, 'turns');
    expect(drafts()).toEqual([[left[name], { name, tin: '' }]]);
    expect(pageInWork()).toBe(left[name].split(' ')[0]);
    lock();
  }
});

test('a late answer settles what was sent, wherever that is by now, and nothing else', () => {
  const KEY = '/online/users sheet';
  const typed = { ...saved, name: 'Ana Cruz' };
  const type = () => {
    changeDraft(KEY, { ...saved }, typed);
    return useUnsaved.getState()[KEY]?.start;
  };
  signIn('ana', 'late');
  const first = type();
  settleDrafts(KEY);
  const next = type();
  forgetSent(KEY, first, typed);
  expect(drafts()).toEqual([[KEY, typed]]);
  lock();
  signIn('ben', 'late');
  type();
  forgetSent(KEY, next, typed);
  expect(drafts()).toEqual([[KEY, typed]]);
  lock();
  signIn('ana', 'late');
  expect(drafts()).toEqual([]);
});
