/** The name of a tender's payment method, for rows that have a `method` and a `method_name`: older ones have no name. */
export const TENDER_NAME = 'ifnull(method_name, upper(substr(method, 1, 1)) || substr(method, 2))';
