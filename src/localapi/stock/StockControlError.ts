/** Why a stock correction was refused; a request answers it with status 422. */
export class StockControlError extends Error {
  override name = 'StockControlError';
}
