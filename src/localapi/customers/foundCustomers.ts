import { plainlyFoundSql } from '@/localapi/core/plainlyFoundSql';
import { digits } from '@/rules/digits';

/** The condition on `customers` for a search by name. Whoever doesn't find Sto. Niño would open a second account. */
export function namedSql(pattern: string, name = 'name'): string {
  return plainlyFoundSql(name, pattern);
}

/** The same on a `customer_id`. */
export function customerNamedSql(pattern: string): string {
  return `customer_id IN (SELECT id FROM customers WHERE ${namedSql(pattern)})`;
}

/** The condition on `customers` for a search by name or number. */
export function nameFoundSql(pattern: string): string {
  return namedSql(pattern, 'concat_ws(char(10), name, customer_no)');
}

/** The same on a `customer_id`. */
export function customerFoundSql(pattern: string): string {
  return `customer_id IN (SELECT id FROM customers WHERE ${nameFoundSql(pattern)})`;
}

/** The condition on `customers` for a search by whatever is known of them. The pattern is that of a `contactKey`. */
export function contactFoundSql(pattern: string): string {
  const names = namedSql(pattern, 'concat_ws(char(10), customers.name, customer_no, company_name)');
  return `(${names} OR ${bareSql('concat_ws(char(10), phone, mobile)')} LIKE ${bareSql(pattern)} ESCAPE '!')`;
}

/** A whole phone number is found however it is written: 0917 123 4567 is also +63 917-123-4567. */
export function contactKey(search: string): string {
  const number = /^[\d ().+-]+$/.test(search) ? digits(search) : '';
  return number.length < 7 ? search : number.replace(/^(0|63(?=\d{9}))/, '');
}

function bareSql(phone: string): string {
  return Array.from(' -().').reduce((sql, gap) => `replace(${sql}, '${gap}', '')`, phone);
}
