/** The condition for products whose name, SKU or barcode contains a text. */
export const PRODUCT_FOUND = "concat_ws(char(10), name, sku, barcode) LIKE ? ESCAPE '!'";
