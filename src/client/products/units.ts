import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { UnitRecord } from '@/rules/records/CatalogueRecords';
import { listOf, str, text } from '@/rules/wire';

/** A unit that products are counted or packed in; products name it by its name. */
export interface UnitOption {
  id: string;
  name: string;
  /** What one of it usually holds. */
  contentUnit: string | null;
}

export async function fetchUnits(): Promise<UnitOption[]> {
  const { data } = await api.get<unknown>(EP.PRODUCTS.UNITS);
  const units = listOf<UnitRecord>(data).filter(({ is_active }) => is_active !== false);
  return units.map(({ id, name, default_content_unit }) => ({
    id: text(id),
    name: text(name),
    contentUnit: str(default_content_unit),
  }));
}
