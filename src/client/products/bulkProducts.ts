import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { num, record, rows, text } from '@/rules/wire';

export interface BulkDeleteResult {
  deleted: number;
  skipped: { id: string; name: string; reason: string }[];
}

export async function bulkDeleteProducts(ids: readonly string[]): Promise<BulkDeleteResult> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.BULK_DELETE, { ids });
  const { deleted_count: deleted, skipped } = record<{ deleted_count: number } & BulkDeleteResult>(data);
  return {
    deleted: num(deleted),
    skipped: rows(skipped).map(({ id, name, reason }) => ({
      id: text(id),
      name: text(name),
      reason: text(reason),
    })),
  };
}

/** The result is how many products went into the target. */
export async function mergeProducts(targetId: string, sourceIds: readonly string[]): Promise<number> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.MERGE, { target_id: targetId, source_ids: sourceIds });
  return num(record<{ merged: number }>(data).merged);
}
