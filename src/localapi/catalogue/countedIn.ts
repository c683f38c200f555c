import type { AppDbTx } from '@/devicedb/AppDb';
import { readReservations } from '@/localapi/stock/availability';
import { unitsOf } from '@/rules/inUnits';

/** A unit as the shop lists it. Products know theirs by either. */
export interface UnitNames {
  name: string;
  abbreviation: string | null;
}

export function listUnitNames(db: AppDbTx): Promise<UnitNames[]> {
  return db.all('SELECT name, abbreviation FROM units');
}

/** Whether both texts name the same unit, such as "pcs" and "Piece". */
export function isSameUnit(one: string, other: string, units: readonly UnitNames[]): boolean {
  const [first, second] = [one, other].map((text) => {
    const written = asSeveral(text);
    const unit = units.find(({ name, abbreviation }) => [name, abbreviation ?? name].map(asSeveral).includes(written));
    return unit ? asSeveral(unit.name) : written;
  });
  return first === second;
}

/** Shops write one unit in either form, and files in any letters. */
function asSeveral(unit: string): string {
  return unitsOf(unit.trim()).toLowerCase();
}

/** The products of which open orders, deliveries and adjustments hold an amount that will move stock later. */
export async function listAwaited(db: AppDbTx): Promise<ReadonlySet<string>> {
  const [reserved, asked] = await Promise.all([
    readReservations(db),
    db.all<{ product_id: string }>(
      `SELECT product_id FROM goods_receipts JOIN goods_receipt_items ON receipt_id = goods_receipts.id
      WHERE status = 'draft'
      UNION SELECT product_id FROM stock_adjustments WHERE status = 'pending'`,
    ),
  ]);
  return new Set([...reserved.keys(), ...asked.map(({ product_id }) => product_id)]);
}
