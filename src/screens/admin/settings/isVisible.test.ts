import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';
import { guest } from '@/testing/guest';

import { isVisible, type PageRule } from './isVisible';

afterEach(() => setActiveMode(null));

const PAGES: Record<string, PageRule> = {
  company: { group: 'business' },
  loyalty: { group: 'business', needsLoyalty: true },
  printer: { group: 'device' },
  backup: { group: 'device', localOnly: true },
};

const holding = (...names: string[]) => ({ role: { permissions: names.map((name) => ({ name })) } });

test.each([
  ['offline', {}, ['printer', 'backup']],
  ['online', {}, ['printer']],
  ['online', holding('loyalty.config.read'), ['printer']],
  ['online', holding('settings.manage'), ['company', 'printer']],
  ['online', holding('settings.manage', 'loyalty.config.read'), ['company', 'printer']],
  [
    'online',
    holding('settings.manage', 'loyalty.config.read', 'loyalty.config.manage'),
    ['company', 'loyalty', 'printer'],
  ],
  ['offline', { is_tenant_admin: true }, ['company', 'loyalty', 'printer', 'backup']],
  ['offline', { is_tenant_admin: true, modules: { loyalty: false } }, ['company', 'printer', 'backup']],
] as const)('%s, the user %j is offered %j', (mode, user, offered) => {
  setActiveMode(mode);
  expect(Object.keys(PAGES).filter((key) => PAGES[key] && isVisible(PAGES[key], guest(user)))).toEqual(offered);
});
