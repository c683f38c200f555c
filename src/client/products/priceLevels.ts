import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { isObject } from '@/rules/jsonObject';
import { bool, num, str, text } from '@/rules/wire';

export interface PriceLevel {
  id: string;
  name: string;
  code: string | null;
  description: string | null;
  /** In percent; 0 for a level without one. */
  markupPercent: number;
  sortOrder: number;
  /** Its prices are the products' selling prices. */
  isDefault: boolean;
  isActive: boolean;
}

/** What a save sends. */
export interface PriceLevelBody {
  name: string;
  code: string | null;
  description: string | null;
  markup_percent: number | null;
  sort_order: number;
  is_default: boolean;
  is_active: boolean;
}

/** Those in use, in the order that the shop gave them. */
export async function fetchPriceLevels(): Promise<PriceLevel[]> {
  const { data: reply } = await api.get<unknown>(EP.PRODUCTS.PRICE_LEVELS);
  const rows: unknown[] = isObject(reply) && Array.isArray(reply.data) ? reply.data : [];
  return rows.map((row) => mapPriceLevel(row)).filter(({ isActive }) => isActive);
}

export async function savePriceLevel(body: PriceLevelBody, id?: string): Promise<void> {
  if (id === undefined) await api.post(EP.PRODUCTS.PRICE_LEVELS, body);
  else await api.put(EP.PRODUCTS.PRICE_LEVEL(id), body);
}

export async function deletePriceLevel(id: string): Promise<void> {
  await api.delete(EP.PRODUCTS.PRICE_LEVEL(id));
}

export function mapPriceLevel(wire: unknown): PriceLevel {
  const level = isObject(wire) ? wire : {};
  return {
    id: text(level.id),
    name: text(level.name),
    code: str(level.code),
    description: str(level.description),
    markupPercent: num(level.markup_percent),
    sortOrder: num(level.sort_order),
    isDefault: bool(level.is_default, false),
    isActive: level.is_active !== false,
  };
}
