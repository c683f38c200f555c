import type { ImportIssue } from '@/client/products/productImport';

export function issueLine({ row, column, message }: ImportIssue): string {
  return `${row > 0 ? `Row ${row}: ` : ''}${column && `${column} — `}${message}`;
}
