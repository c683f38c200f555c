import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { notify } from '@/platform/notices';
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

/** Says each reason once, with all products that were kept for it. */
export function deletionNotice({ deleted, skipped }: BulkDeleteResult): Parameters<typeof notify> {
  if (skipped.length === 0) return ['success', `${deleted} deleted`];
  const kept = new Map<string, string[]>();
  for (const { name, reason } of skipped) {
    const shared = reason.replace(/ has [\d.,]+ in stock/, ' has stock');
    kept.set(shared, [...(kept.get(shared) ?? []), name]);
  }
  const title = `${deleted > 0 ? `${deleted} deleted, ` : ''}${skipped.length} skipped`;
  return ['info', title, [...kept].map(([reason, names]) => `${reason}\n${names.join(', ')}`).join('\n'), 10_000];
}

/** The result is how many products went into the target. */
export async function mergeProducts(targetId: string, sourceIds: readonly string[]): Promise<number> {
  const { data } = await api.post<unknown>(EP.PRODUCTS.MERGE, { target_id: targetId, source_ids: sourceIds });
  return num(record<{ merged: number }>(data).merged);
}
