import type { PermissionRow } from '@/client/admin/roles';

import { actionLabel, moduleName } from './permissionLabels';

/** Viewing, changing, and what could do harm: deleting, voiding, approving. */
type Tier = 0 | 1 | 2;

export const RISKY: Tier = 2;

export interface PermissionAction {
  id: string;
  action: string;
  label: string;
  tier: Tier;
}

export interface PermissionModule {
  key: string;
  name: string;
  area: AreaId;
  actions: readonly PermissionAction[];
}

export interface PermissionArea {
  id: AreaId;
  label: string;
  modules: readonly PermissionModule[];
}

/** All permissions that a role can have, as the editor shows them. */
export interface PermissionModel {
  areas: readonly PermissionArea[];
  modules: readonly PermissionModule[];
  allIds: readonly string[];
}

/** The ids of the granted permissions. */
export type Selection = ReadonlySet<string>;

export type AccessLevel = 'none' | 'view' | 'edit' | 'full';

/** Each level allows everything up to its tier. */
export const LEVELS = [
  { value: 'none', label: 'None', tier: -1 },
  { value: 'view', label: 'View', tier: 0 },
  { value: 'edit', label: 'Edit', tier: 1 },
  { value: 'full', label: 'Full', tier: 2 },
] as const satisfies readonly { value: AccessLevel; label: string; tier: number }[];

const AREAS = [
  {
    id: 'sales',
    label: 'Sales & customers',
    roots: [
      'customers',
      'quotations',
      'orders',
      'invoices',
      'credit_notes',
      'deposits',
      'payments',
      'pos',
      'loyalty',
      'pricing',
    ],
  },
  {
    id: 'stock',
    label: 'Products & stock',
    roots: ['products', 'categories', 'inventory', 'distribution', 'pharmacy'],
  },
  { id: 'money', label: 'Money', roots: ['expenses', 'bank_accounts', 'approvals', 'reports'] },
  { id: 'care', label: 'Animal bite care', roots: ['abc', 'patients', 'clinic_staff'] },
  /** Contains whatever no other area does. */
  { id: 'admin', label: 'Administration', roots: [] },
] as const;

type AreaId = (typeof AREAS)[number]['id'];

const RISKY_ACTIONS =
  /(^|\.)(delete|void|approve|manage|administer|deactivate|override|dispose|modules|finalize|cancel)$|^approve_/;

export function tierOf(action: string): Tier {
  if (/(^|\.)(read|view)$/.test(action)) return 0;
  return RISKY_ACTIONS.test(action) ? 2 : 1;
}

export function buildModel(permissions: readonly PermissionRow[]): PermissionModel {
  const actionsOf = new Map<string, PermissionAction[]>();
  for (const { id, module, action } of permissions) {
    const key = module ?? 'other';
    const actions = actionsOf.get(key) ?? [];
    actions.push({ id, action, label: actionLabel(action, key), tier: tierOf(action) });
    actionsOf.set(key, actions);
  }
  const found = [...actionsOf].map(([key, actions]) => ({
    key,
    name: moduleName(key),
    area: areaOf(key),
    actions: [...actions].sort((a, b) => a.tier - b.tier || a.label.localeCompare(b.label)),
  }));
  const areas = AREAS.map(({ id, label }) => ({
    id,
    label,
    modules: found.filter(({ area }) => area === id).sort((a, b) => a.name.localeCompare(b.name)),
  })).filter(({ modules }) => modules.length > 0);
  const modules = areas.flatMap((area) => area.modules);
  return { areas, modules, allIds: modules.flatMap(({ actions }) => actions.map(({ id }) => id)) };
}

function areaOf(key: string): AreaId {
  const root = rootOf(key);
  return AREAS.find(({ roots }) => roots.some((own) => own === root))?.id ?? 'admin';
}

function rootOf(key: string): string {
  return key.split('.')[0] ?? key;
}

function idsUpTo({ actions }: PermissionModule, highest: number): string[] {
  return actions.filter(({ tier }) => tier <= highest).map(({ id }) => id);
}

/** A level that adds nothing to the one below isn't offered. */
export function levelAvailable({ actions }: PermissionModule, level: AccessLevel): boolean {
  return level === 'none' || actions.some(({ tier }) => tier === tierOfLevel(level));
}

function tierOfLevel(level: AccessLevel): number {
  return LEVELS.find(({ value }) => value === level)?.tier ?? -1;
}

/** Adds back what the editor hides because the workspace doesn't use it: those permissions stay as they are. */
export function withUnseen({ allIds }: PermissionModel, held: readonly string[], before: readonly string[]): string[] {
  return [...held, ...before.filter((id) => !allIds.includes(id))];
}

/** "custom" if the permissions match no level. */
export function levelOf(module: PermissionModule, selection: Selection): AccessLevel | 'custom' {
  const held = heldIn(module, selection).length;
  const isLevel = ({ value, tier }: (typeof LEVELS)[number]) => {
    const ids = idsUpTo(module, tier);
    return levelAvailable(module, value) && ids.length === held && ids.every((id) => selection.has(id));
  };
  return LEVELS.find(isLevel)?.value ?? 'custom';
}

export function withLevel(selection: Selection, modules: readonly PermissionModule[], level: AccessLevel): Selection {
  const next = new Set(selection);
  for (const module of modules) {
    for (const { id } of module.actions) next.delete(id);
    for (const id of idsUpTo(module, tierOfLevel(level))) next.add(id);
  }
  return next;
}

export function toggled(selection: Selection, id: string): Selection {
  const next = new Set(selection);
  if (!next.delete(id)) next.add(id);
  return next;
}

export function countIn(modules: readonly PermissionModule[], selection: Selection) {
  const total = modules.reduce((sum, { actions }) => sum + actions.length, 0);
  const granted = modules.reduce((sum, module) => sum + heldIn(module, selection).length, 0);
  return { granted, total };
}

export function heldIn({ actions }: PermissionModule, selection: Selection): PermissionAction[] {
  return actions.filter(({ id }) => selection.has(id));
}

export interface RolePreset {
  id: string;
  label: string;
  desc: string;
  ids: Selection;
}

/** The highest tier that a template allows in a module, if any. */
type Grants = (module: PermissionModule) => Tier | null;

const CASHIER_CHANGES = new Set(['pos', 'customers', 'invoices', 'deposits', 'payments']);
const CASHIER_SEES = new Set(['products', 'dashboard']);
const ACCOUNTANT_KEEPS = new Set(['invoices', 'credit_notes', 'payments']);

const PRESETS: readonly (Omit<RolePreset, 'ids'> & { grants: Grants })[] = [
  { id: 'full', label: 'Full access', desc: 'Everything, including users and settings.', grants: () => 2 },
  {
    id: 'manager',
    label: 'Branch manager',
    desc: 'Runs the branch; approves, but no admin setup.',
    grants: ({ key, area }) => {
      if (area !== 'admin') return 2;
      return key === 'dashboard' || key === 'branches' ? 0 : null;
    },
  },
  {
    id: 'cashier',
    label: 'Cashier',
    desc: 'Sells, invoices and looks up customers.',
    grants: ({ key }) => {
      if (CASHIER_CHANGES.has(rootOf(key))) return 1;
      return CASHIER_SEES.has(rootOf(key)) ? 0 : null;
    },
  },
  {
    id: 'accountant',
    label: 'Accountant',
    desc: 'Money, invoices and reports. Read-only on sales.',
    grants: ({ key, area }) => {
      if (area === 'money' || ACCOUNTANT_KEEPS.has(rootOf(key))) return 2;
      return area === 'sales' || key === 'dashboard' ? 0 : null;
    },
  },
  { id: 'viewer', label: 'View only', desc: 'Can look at everything, change nothing.', grants: () => 0 },
];

export function buildPresets(modules: readonly PermissionModule[]): RolePreset[] {
  return PRESETS.map(({ id, label, desc, grants }) => ({
    id,
    label,
    desc,
    ids: new Set(modules.flatMap((module) => idsUpTo(module, grants(module) ?? -1))),
  }));
}

export function sameSet(one: Selection, other: Selection): boolean {
  return one.size === other.size && [...one].every((id) => other.has(id));
}
