import { userHasPermission } from '@/client/session/access';
import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';

import { GROUPS, SIDEBAR, type ShellAccordion, type ShellGroup } from './groups';
import { MODULES, type ModuleKey, type ShellModule } from './modules';

export interface VisibleAccordion extends ShellAccordion {
  modules: ShellModule[];
}

interface VisibleSection {
  label: string;
  rows: (ShellModule | VisibleAccordion)[];
}

export interface VisibleGroup {
  group: ShellGroup;
  items: ShellModule[];
  acc: VisibleAccordion[];
  after: ShellModule[];
  accFirst: boolean;
}

/** The tablet's sidebar, as far as the user may see it. */
export function visibleSidebar(user: AuthUser | null): VisibleSection[] {
  const visibleRow = (row: ModuleKey | ShellAccordion): VisibleSection['rows'] =>
    typeof row === 'string' ? visibleModules(user, [row]) : visibleAccordions(user, [row]);
  return SIDEBAR.map(({ label, rows }) => ({ label, rows: rows.flatMap(visibleRow) })).filter(
    ({ rows }) => rows.length > 0,
  );
}

export function visibleGroup(user: AuthUser | null, id: string): VisibleGroup | null {
  const group = groupById(id);
  if (!group) return null;
  return {
    group,
    items: visibleModules(user, group.items),
    acc: visibleAccordions(user, group.acc),
    after: visibleModules(user, group.after),
    accFirst: group.accFirst ?? false,
  };
}

function visibleModules(user: AuthUser | null, keys: readonly ModuleKey[] = []): ShellModule[] {
  return keys.map((key) => MODULES[key]).filter(({ show }) => show(user));
}

function visibleAccordions(user: AuthUser | null, accordions: readonly ShellAccordion[] = []): VisibleAccordion[] {
  return accordions
    .map((accordion) => ({ ...accordion, modules: visibleModules(user, accordion.items) }))
    .filter(({ modules }) => modules.length > 0);
}

export function groupById(id: string): ShellGroup | undefined {
  return GROUPS.find((group) => group.id === id);
}

/** What a group's tab opens. */
export function hrefOfGroup(id: string): `/online/dashboard` | `/online/hub/${string}` {
  return id === 'dashboard' ? '/online/dashboard' : `/online/hub/${id}`;
}

/** The paths of all groups. If two match, the first one counts. */
const GROUP_PATHS = GROUPS.flatMap(({ id, items, acc = [], after = [] }) =>
  [...items, ...acc.flatMap((accordion) => accordion.items), ...after].flatMap((key) => {
    const { href } = MODULES[key];
    return href === undefined || href === '/online' ? [] : [{ href, id }];
  }),
);

/** Paths that belong to a group but aren't one of its modules. */
const OTHER_PATHS = [
  ['/online/customer', 'manage'],
  ['/online/invoice', 'finance'],
  ['/online/order', 'finance'],
  ['/online/receive', 'inventory'],
  ['/online/goods-receipt', 'inventory'],
  ['/online/supplier-form', 'inventory'],
] as const;

const HUB = '/online/hub/';

/** The id of the group that a path belongs to. */
export function groupOfPath(path: string): string {
  if (path === '/online' || path === '/online/') return 'register';
  if (path.startsWith(HUB)) return path.slice(HUB.length).split('/')[0] ?? '';
  if (path === '/online/dashboard') return 'dashboard';
  return (
    GROUP_PATHS.find(({ href }) => isWithin(path, href))?.id ??
    OTHER_PATHS.find(([start]) => path.startsWith(start))?.[1] ??
    'dashboard'
  );
}

/**
 * The module that a path opens and that the user's role doesn't allow. The menus leave it out, but an old link or a
 * typed address still leads there. An owner may open everything.
 */
export function refusedModule(user: AuthUser | null, path: string): ShellModule | undefined {
  if (!user || user.is_tenant_admin) return undefined;
  const module = moduleAt(path);
  const mayOpen = !module || module.show(user) || module.readers?.some((name) => userHasPermission(user, name));
  return mayOpen ? undefined : module;
}

/** A page that the menus of this device never show, because only a server has what belongs there. */
export function lacksServer(path: string): boolean {
  return isLocalBackend() && moduleAt(path)?.serverOnly === true;
}

function moduleAt(path: string): ShellModule | undefined {
  return Object.values(MODULES).find(({ href }) => href === path);
}

/** Pages of a module whose paths don't start with its own. */
const RECORD_PATHS: Readonly<Record<string, RegExp | undefined>> = {
  '/online/receiving': /^\/online\/(goods-receipt\/|receive-new$)/,
  '/online/suppliers': /^\/online\/supplier-form$/,
  '/online/orders': /^\/online\/order(\/|-new$)/,
  '/online/customers': /^\/online\/customer\//,
  '/online/invoices': /^\/online\/invoice\//,
};

/** The list that a record or a form belongs to. */
export function listOfPath(path: string): ShellModule['href'] {
  return Object.values(MODULES).find((module) => isModuleActive(module, path))?.href;
}

/** Whether a path belongs to a module, and not to one with a longer path. */
export function isModuleActive(module: ShellModule, path: string): boolean {
  return (
    matches(module, path) &&
    !Object.values(MODULES).some((other) => other.href?.startsWith(`${module.href}/`) === true && matches(other, path))
  );
}

function matches({ href }: ShellModule, path: string): boolean {
  if (href === undefined) return false;
  if (href === '/online') return path === href;
  return isWithin(path, href) || RECORD_PATHS[href]?.test(path) === true;
}

function isWithin(path: string, href: string): boolean {
  return path === href || path.startsWith(`${href}/`);
}
