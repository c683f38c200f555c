import type { AppDbTx } from '@/devicedb/AppDb';
import { invalid, notFound } from '@/localapi/core/replies';
import { newId } from '@/rules/newId';

/** Takes the lot out of sale for good, and has the register fetch its product again. */
export async function recallBatchTx(
  tx: AppDbTx,
  recall: { batchId: string; notes: string; recalledBy: string; at: string },
): Promise<void> {
  const { batchId, notes, recalledBy, at } = recall;
  const [lot = notFound('Batch')] = await tx.all<{ product_id: string }>(
    'SELECT product_id FROM product_batches WHERE id = ?',
    [batchId],
  );
  const earlier = await tx.all('SELECT 1 FROM distribution_recalls WHERE batch_id = ?', [batchId]);
  if (earlier.length > 0) invalid('batch', 'This batch has already been recalled.');
  await Promise.all([
    tx.run(
      'INSERT INTO distribution_recalls (id, batch_id, recall_notes, recalled_by, recalled_at) VALUES (?, ?, ?, ?, ?)',
      [newId(), batchId, notes, recalledBy, at],
    ),
    tx.run('UPDATE product_batches SET is_active = 0 WHERE id = ?', [batchId]),
    tx.run('UPDATE products SET updated_at = ? WHERE id = ?', [at, lot.product_id]),
  ]);
}
