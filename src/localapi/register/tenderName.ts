/** The name of a payment's method, for rows with a `method` and a `method_name`: older rows have no name. */
export const TENDER_NAME = 'ifnull(method_name, upper(substr(method, 1, 1)) || substr(method, 2))';
