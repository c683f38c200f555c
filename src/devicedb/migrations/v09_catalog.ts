import type { Migration } from './Migration';

export const v09: Migration = {
  version: 9,
  name: 'catalog',
  sql: `
    ALTER TABLE products ADD COLUMN description TEXT;
    ALTER TABLE products ADD COLUMN image_url TEXT;
    ALTER TABLE products ADD COLUMN mrp INTEGER;
    ALTER TABLE products ADD COLUMN product_type TEXT NOT NULL DEFAULT 'physical';
    ALTER TABLE products ADD COLUMN deleted_at TEXT;

    ALTER TABLE categories ADD COLUMN description TEXT;

    ALTER TABLE units ADD COLUMN default_content_unit TEXT;
    ALTER TABLE units ADD COLUMN is_system INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE units ADD COLUMN sort_order INTEGER NOT NULL DEFAULT 0;
    UPDATE units SET is_system = 1 WHERE id LIKE 'unit_%';

    ALTER TABLE price_levels ADD COLUMN code TEXT;
    ALTER TABLE price_levels ADD COLUMN description TEXT;
    ALTER TABLE price_levels ADD COLUMN markup_percent REAL;

    ALTER TABLE discount_types ADD COLUMN description TEXT;
    ALTER TABLE discount_types ADD COLUMN id_label TEXT;
    ALTER TABLE discount_types ADD COLUMN id_placeholder TEXT;
    ALTER TABLE discount_types ADD COLUMN requires_approval INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE discount_types ADD COLUMN modules_visibility TEXT;
    ALTER TABLE discount_types ADD COLUMN is_system INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE discount_types ADD COLUMN updated_at TEXT;
    UPDATE discount_types SET updated_at = strftime('%Y-%m-%dT%H:%M:%fZ', 'now');
  `,
};
