import { type Centavos, roundCentavos } from './money';

/** The base unit, or a pack in which a product is also sold. */
export interface SellUnit {
  uomId: string | null;
  name: string | null;
  /** Base units in one. */
  packSize: number;
  /** Centavos for the whole pack, whatever the price level. */
  explicitPrice: Centavos | null;
}

export const BASE_UNIT: SellUnit = { uomId: null, name: null, packSize: 1, explicitPrice: null };

/** The price of one selling unit, from the price of one base unit. */
export function packPrice(
  unitPrice: Centavos,
  { packSize, explicitPrice }: Pick<SellUnit, 'packSize'> & Partial<SellUnit>,
): Centavos {
  return packSize === 1 ? unitPrice : (explicitPrice ?? roundCentavos(unitPrice * packSize));
}

/** How many whole selling units a base quantity holds. */
export function unitCeiling(baseQty: number, packSize: number): number {
  return packSize > 0 ? Math.floor(baseQty / packSize + 1e-9) : 0;
}
