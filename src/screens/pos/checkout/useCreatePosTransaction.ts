import { POSK } from '@/client/cache/queryKeys';
import { queryClient } from '@/client/cache/queryClient';
import { useWrite } from '@/client/cache/useWrite';
import { createTransaction, type PosSaleRequest } from '@/client/register/sales';
import type { CartLine } from '@/screens/pos/cart/CartLine';
import { useCartStore } from '@/screens/pos/cart/useCartStore';

export interface SentSale {
  request: PosSaleRequest;
  /** Of the cart as it was sent, with its lines. */
  key: string;
  lines: readonly CartLine[];
}

/** The cashier sees first that the sale is recorded: what the register has read is refreshed a moment later. */
const REFRESH_MS = 250;

export function useCreatePosTransaction() {
  return useWrite(
    async (sent: SentSale) => {
      const sale = await recordSale(sent);
      setTimeout(() => void queryClient.invalidateQueries({ queryKey: POSK.all }), REFRESH_MS);
      return sale;
    },
    [],
    null,
  );
}

/** A recorded sale leaves the cart at once, also when a lock has taken its sheet away meanwhile. */
export async function recordSale({ request, key, lines }: SentSale) {
  const sale = await createTransaction(request, key);
  takeOut(key, lines);
  return sale;
}

/** What somebody has rung up since the sale was sent stays. */
function takeOut(key: string, sold: readonly CartLine[]): void {
  const cart = useCartStore.getState();
  if (cart.saleKey !== key) {
    for (const { uid, qty } of sold) {
      const line = cart.lines.find((other) => other.uid === uid);
      if (line) cart.setQty(uid, line.qty - qty);
    }
    if (useCartStore.getState().lines.length > 0) return;
  }
  cart.clear();
}
