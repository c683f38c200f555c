import type { SqlValue } from '@/platform/database/driver';

/** The conditions whose value was given, joined for WHERE, with the values that they bind. */
export function givenFilters(conditions: readonly (readonly [sql: string, value: SqlValue | undefined])[]): {
  where: string;
  params: SqlValue[];
} {
  const given = conditions.flatMap(([sql, value]) => (value === undefined || value === null ? [] : [{ sql, value }]));
  return { where: ['TRUE', ...given.map(({ sql }) => sql)].join(' AND '), params: given.map(({ value }) => value) };
}
