import type { PriceLevel } from '@/client/products/priceLevels';
import type { ProductModel } from '@/client/products/products';
import { csvText } from '@/rules/csv';
import type { Pesos } from '@/rules/money';

/** A line of the price list. */
export interface PriceRow {
  sku: string;
  name: string;
  variant: string;
  category: string;
  /** Null for a product with variants, which have prices of their own. */
  price: Pesos | null;
  /** By price level. */
  tiers: ReadonlyMap<string, number>;
  isHeader: boolean;
}

type Listed = Pick<ProductModel, 'name' | 'sku' | 'categoryName' | 'sellingPrice' | 'variants' | 'tiers'>;

const NO_TIERS: PriceRow['tiers'] = new Map();

/** A product, followed by its variants if it has any. */
export function flattenPriceList(products: readonly Listed[]): PriceRow[] {
  return products.flatMap(({ name, sku, categoryName, sellingPrice, variants, tiers }) => {
    const isHeader = variants.length > 0;
    const shared = { name, category: categoryName ?? '' };
    return [
      {
        ...shared,
        sku: sku ?? '',
        variant: '',
        price: isHeader ? null : sellingPrice,
        tiers: new Map(tiers.map(({ levelId, price }) => [levelId, price])),
        isHeader,
      },
      ...variants.map((variant) => ({
        ...shared,
        sku: variant.sku ?? '',
        variant: variant.name,
        price: variant.sellingPrice,
        tiers: NO_TIERS,
        isHeader: false,
      })),
    ];
  });
}

export function levelLabel({ code, name }: Pick<PriceLevel, 'code' | 'name'>): string {
  return code ?? name;
}

export function priceListCsv(products: readonly Listed[], levels: readonly PriceLevel[]): string {
  return csvText([
    ['SKU', 'Product Name', 'Variant', 'Category', 'Selling Price', ...levels.map(levelLabel)],
    ...flattenPriceList(products).map((row) => csvCells(row, levels)),
  ]);
}

function csvCells({ sku, name, variant, category, price, tiers }: PriceRow, levels: readonly PriceLevel[]) {
  const prices = [price, ...levels.map(({ id }) => tiers.get(id))];
  return [sku, name, variant, category, ...prices.map((each) => each?.toFixed(2) ?? null)];
}
