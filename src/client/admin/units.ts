import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import type { UnitRecord } from '@/rules/records/CatalogueRecords';
import { num, pageOf, record, str, text } from '@/rules/wire';

/** A unit that products are sold or packed in. */
export interface UnitRow {
  id: string;
  name: string;
  /** The usual content of one. */
  defaultContentUnit: string | null;
  isActive: boolean;
  /** Every shop has it: it keeps its name and can't be deleted. */
  isSystem: boolean;
  sortOrder: number;
}

/** A unit as its form holds it. */
export interface UnitDraft {
  /** Undefined for a new unit. */
  id?: string;
  name: string;
  content: string;
  isActive: boolean;
  /** Its name can't be changed. */
  locked: boolean;
}

export const NEW_UNIT: UnitDraft = { name: '', content: '', isActive: true, locked: false };

/** The ones that every shop has come first. */
export async function fetchUnitRows(): Promise<UnitRow[]> {
  const { rows } = pageOf((await api.get<unknown>(EP.ADMIN.UNITS)).data, mapUnit);
  return rows.sort(
    (a, b) => Number(b.isSystem) - Number(a.isSystem) || a.sortOrder - b.sortOrder || a.name.localeCompare(b.name),
  );
}

export const saveUnit = saverOf(EP.ADMIN.UNITS, EP.ADMIN.UNIT, unitBody, { method: 'patch' });

export function mapUnit(wire: unknown): UnitRow {
  const unit = record<UnitRecord>(wire);
  return {
    id: text(unit.id),
    name: text(unit.name),
    defaultContentUnit: str(unit.default_content_unit),
    isActive: unit.is_active !== false,
    isSystem: Boolean(unit.is_system),
    sortOrder: num(unit.sort_order),
  };
}

export function unitDraft({ id, name, defaultContentUnit, isActive, isSystem }: UnitRow): UnitDraft {
  return { id, name, content: defaultContentUnit ?? '', isActive, locked: isSystem };
}

export function unitBody({ name, content, isActive, locked }: UnitDraft) {
  return { name: locked ? name : name.trim(), default_content_unit: content.trim() || null, is_active: isActive };
}
