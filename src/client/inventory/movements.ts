import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { personName } from '@/rules/personName';
import type { MovementRecord } from '@/rules/records/StockRecords';
import { roundQty } from '@/rules/roundQty';
import { nameOf, num, numOrNull, pageOf, record, str, text, type Page } from '@/rules/wire';

/** Goods that came or went. */
export interface MovementEntry {
  id: string;
  productId: string | null;
  product: string;
  type: string;
  typeLabel: string;
  /** In the base unit; below zero for what went. */
  qty: number;
  qtyBefore: number | null;
  qtyAfter: number | null;
  warehouse: string | null;
  /** The kind of document behind it, with its number where that is short. */
  ref: string | null;
  lot: string | null;
  at: string | null;
  by: string | null;
  notes: string | null;
}

export interface MovementFilter {
  page: number;
  perPage?: number;
  productId?: string;
  type?: string;
  warehouseId?: string;
  /** Business days, both included. */
  from?: string;
  to?: string;
  /** A part of the lot's number. */
  lot?: string;
}

export interface MovementSummary {
  in: number;
  /** Above zero. */
  out: number;
  net: number;
  byType: { type: string; label: string; net: number; count: number }[];
}

/** In the order in which they are offered and summed up. */
export const MOVEMENT_TYPES: ReadonlyMap<string, string> = new Map([
  ['opening', 'Opening'],
  ['receive', 'Received'],
  ['adjustment', 'Adjustment'],
  ['adjustment_in', 'Adjustment in'],
  ['adjustment_out', 'Adjustment out'],
  ['transfer_cancel', 'Transfer cancel'],
  ['reserve', 'Reserve'],
  ['unreserve', 'Unreserve'],
  ['transfer_out', 'Transfer out'],
  ['transfer_in', 'Transfer in'],
  ['sale', 'Sale'],
  ['sale_return', 'Return'],
  ['purchase_return', 'Supplier return'],
  ['disposal', 'Disposal'],
]);

/** The latest first. */
export async function fetchMovements(filter: MovementFilter): Promise<Page<MovementEntry>> {
  const { page, perPage = 30, productId, type, warehouseId, from, to, lot } = filter;
  const params = {
    per_page: perPage,
    page,
    product_id: productId || undefined,
    type: type || undefined,
    warehouse_id: warehouseId || undefined,
    from: from || undefined,
    to: to || undefined,
    lot_number: lot || undefined,
  };
  return pageOf((await api.get<unknown>(EP.INVENTORY.MOVEMENTS, { params })).data, mapMovement);
}

export function mapMovement(wire: unknown): MovementEntry {
  const moved = record<MovementRecord>(wire);
  const variant = nameOf(moved.variant);
  const type = str(moved.type) ?? '';
  return {
    id: text(moved.id),
    productId: text(moved.product_id) || null,
    product: [nameOf(moved.product) ?? 'Product', variant].filter(Boolean).join(' — '),
    type,
    typeLabel: movementLabel(type),
    qty: num(moved.qty),
    qtyBefore: numOrNull(moved.qty_before),
    qtyAfter: numOrNull(moved.qty_after),
    warehouse: nameOf(moved.warehouse),
    ref: referenceOf(str(moved.reference_type), text(moved.reference_id)),
    lot: str(moved.lot_number) ?? str(record(moved.batch).lot_number),
    at: str(moved.transacted_at),
    by: personName(moved.created_by),
    notes: str(moved.notes)?.replace('count_correction', 'count correction') ?? null,
  };
}

export function summarizeMovements(entries: readonly MovementEntry[]): MovementSummary {
  const byType = new Map<string, MovementSummary['byType'][number]>();
  let came = 0;
  let went = 0;
  for (const { type, typeLabel, qty } of entries) {
    if (qty > 0) came += qty;
    else went -= qty;
    const group = byType.get(type) ?? { type, label: typeLabel, net: 0, count: 0 };
    byType.set(type, { ...group, net: roundQty(group.net + qty), count: group.count + 1 });
  }
  return {
    in: roundQty(came),
    out: roundQty(went),
    net: roundQty(came - went),
    byType: [...byType.values()].sort((one, other) => placeOf(one.type) - placeOf(other.type)),
  };
}

const PLACES = [...MOVEMENT_TYPES.keys()];

function placeOf(type: string): number {
  const place = PLACES.indexOf(type);
  return place < 0 ? PLACES.length : place;
}

export function movementLabel(type: string): string {
  return MOVEMENT_TYPES.get(type) ?? type.replace('_', ' ');
}

/** "App\Models\PurchaseOrder" becomes "Purchase Order". Long ids are left out, because nobody could read them out. */
function referenceOf(kind: string | null, id: string): string | null {
  if (kind === null) return null;
  const words = kind.slice(kind.lastIndexOf('\\') + 1).replace(/([a-z])([A-Z])/g, '$1 $2');
  return id !== '' && id.length <= 8 ? `${words} #${id}` : words;
}
