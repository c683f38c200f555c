import type { SqlValue } from '@/platform/database/driver';

/** The conditions that have a value, joined for WHERE, together with their values. */
export function givenFilters(conditions: readonly (readonly [sql: string, value: SqlValue | undefined])[]): {
  where: string;
  params: SqlValue[];
} {
  const given = conditions.flatMap(([sql, value]) => (value === undefined || value === null ? [] : [{ sql, value }]));
  return { where: ['TRUE', ...given.map(({ sql }) => sql)].join(' AND '), params: given.map(({ value }) => value) };
}
