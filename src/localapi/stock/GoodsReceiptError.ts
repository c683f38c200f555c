/** Why a goods receipt was refused; a request answers it with status 422. */
export class GoodsReceiptError extends Error {
  override name = 'GoodsReceiptError';
}
