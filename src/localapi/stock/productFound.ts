/** The condition on a product's columns that a search for its name, its SKU or its barcode sets. */
export const PRODUCT_FOUND = "concat_ws(char(10), name, sku, barcode) LIKE ? ESCAPE '!'";
