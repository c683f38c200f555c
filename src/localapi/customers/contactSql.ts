/** How a customer is reached: by phone, else on a mobile. */
export const CONTACT_SQL = "coalesce(nullif(customers.phone, ''), nullif(customers.mobile, ''))";
