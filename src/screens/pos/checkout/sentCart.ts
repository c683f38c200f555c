import { EARLIER_TRY } from '@/client/cache/sendTry';
import { isRefused } from '@/client/http/errors';
import { getOfflineStack } from '@/client/register/offlineStack';
import { pinSentCart, readSentCart } from '@/client/register/pins';
import { cataloguePlace } from '@/client/register/place';
import { notify } from '@/platform/notices';
import { ask } from '@/platform/question';
import { isLocalBackend } from '@/rules/activeMode';
import { counted, peso } from '@/rules/fmt';
import { parseJsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { cartTotals } from '@/screens/pos/cart/cartMath';
import { useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

// A server may have recorded a sale whose answer nobody received. Such a cart outlives the app, with its key.

interface DatedOrder {
  orderDate: string | null;
}

interface SentCart extends SoldCart {
  /** What was sent, for a cart that goes on an account: its payment doesn't belong to the cart. */
  order?: DatedOrder;
}

const lookedAt = new Set<string | null>();

/** The last cart that was sent without an answer, and its shop. */
let unanswered: { place: string | null; cart: SentCart } | null = null;

/** For requests that ask a server to record a cart. */
export async function keepWhileSent<Recorded>(sent: SentCart, send: () => Promise<Recorded>): Promise<Recorded> {
  const { key, lines, discount, customer, walkInName, order } = sent;
  const place = cataloguePlace();
  write(JSON.stringify({ key, lines, discount, customer, walkInName, order }));
  try {
    return await send();
  } catch (error) {
    if (isRefused(error, unanswered?.cart.key === key)) forgetSentCart();
    else if (!isLocalBackend()) unanswered = { place, cart: sent };
    throw error;
  }
}

/**
 * A cart's order as it is sent, and under which key. If the last try was not answered, its repetition belongs to the day
 * of that try. If it had another payment, this is a new order: the person is asked first, and null means that they would
 * rather look.
 */
export async function tryOfOrder<Order extends DatedOrder>(
  key: string,
  order: Order,
): Promise<{ key: string; order: Order } | null> {
  const isTried = unanswered?.place === cataloguePlace() && unanswered.cart.key === key;
  const tried = isTried ? unanswered?.cart.order : undefined;
  const again = { ...order, ...(tried && { orderDate: tried.orderDate }) };
  if (!isTried || JSON.stringify(tried) === JSON.stringify(again)) return { key, order: again };
  if (!(await ask(EARLIER_TRY))) return null;
  const saleKey = newId();
  if (useCartStore.getState().saleKey === key) useCartStore.setState({ saleKey });
  return { key: saleKey, order };
}

/**
 * A changed cart is another sale, but the earlier version may have been recorded. Returns a warning that says so, or
 * null if there is no such sale.
 */
export function unansweredSale(): { title: string; message: string } | null {
  if (unanswered?.place !== cataloguePlace() || unanswered.cart.key === useCartStore.getState().saleKey) return null;
  const { lines, discount, customer } = unanswered.cart;
  const sale = `${peso(cartTotals(lines, discount).total)} for ${customer?.name ?? counted(lines.length, 'item')}`;
  return {
    title: 'The last sale was not answered',
    message: `${sale} may have been recorded. Look in the history before you charge this cart as well.`,
  };
}

export function forgetSentCart(): void {
  unanswered = null;
  write(null);
}

/** Only once after each start: a cart that is given up later isn't brought back. */
export async function bringBackSentCart(): Promise<void> {
  const place = cataloguePlace();
  if (isLocalBackend() || lookedAt.has(place)) return;
  lookedAt.add(place);
  try {
    const sent = parseJsonObject(await readSentCart((await getOfflineStack()).store)) as SentCart | null;
    if (!sent || cataloguePlace() !== place || useCartStore.getState().lines.length > 0) return;
    const { key: saleKey, discount, customer, walkInName } = sent;
    // Infinite numbers can't be stored, and the ids of lines start again with the app.
    const lines = sent.lines.map((line) =>
      Object.assign(line, { uid: `sent-${line.uid}`, maxBaseQty: line.maxBaseQty ?? Infinity }),
    );
    useCartStore.setState({ lines, discount, customer, walkInName, saleKey });
    unanswered = { place, cart: sent };
    notify('info', 'The last sale was not answered', 'Charge it again: it is recorded only once.');
  } catch {
    // The sales history shows what was recorded.
  }
}

function write(cart: string | null): void {
  if (isLocalBackend()) return;
  getOfflineStack()
    .then(({ store }) => pinSentCart(store, cart))
    .catch(() => {});
}
