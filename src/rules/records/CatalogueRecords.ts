import type { Pesos } from '@/rules/money';

/** A category of products. */
export interface CategoryRecord {
  id: string;
  name: string;
  description: string | null;
  parent_id: string | null;
  parent: { id: string; name: string } | null;
  children: { id: string; name: string; parent_id: string | null }[];
  sort_order: number;
  is_active: boolean;
}

export interface UnitRecord {
  id: string;
  name: string;
  abbreviation: string | null;
  default_content_unit: string | null;
  is_active: boolean;
  is_system: boolean;
  sort_order: number;
}

export interface PriceLevelRecord {
  id: string;
  name: string;
  code: string | null;
  description: string | null;
  markup_percent: number | null;
  sort_order: number;
  is_default: boolean;
  is_active: boolean;
}

/** A product as one branch of a server sells it. */
export interface BranchProductRecord {
  product_id: string;
  product: {
    id: string;
    name: string;
    sku: string | null;
    category: { name: string } | null;
    selling_price: Pesos;
  };
  /** Null where the branch sells at the product's own price. */
  selling_price: Pesos | null;
  effective_price: Pesos;
  is_active: boolean;
  notes: string | null;
}

/** What was found in a file, before it is imported. */
export interface ImportPreviewReply {
  summary: { total_products: number; unnamed_rows: number };
  /** Only the first products of the file. */
  products: { name: string }[];
  has_more: boolean;
}

/** The result of an import. */
export interface ImportReply {
  success: boolean;
  message: string;
  results: { products_created: number; products_updated: number; errors: unknown[]; warnings: unknown[] };
  /** Why the file was refused. */
  errors?: unknown;
}
