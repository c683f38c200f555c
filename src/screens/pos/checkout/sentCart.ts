import { EARLIER_TRY } from '@/client/cache/sendTry';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { isRefused } from '@/client/http/errors';
import { underKey } from '@/client/http/underKey';
import { listQueuedSales } from '@/client/register/offlineSales';
import { getOfflineStack } from '@/client/register/offlineStack';
import { pinSentCart, readSentCart } from '@/client/register/pins';
import { cataloguePlace } from '@/client/register/place';
import { keepWorkNow, ownName, personNow, personOf } from '@/client/session/keptWork';
import { notify } from '@/platform/notices';
import { ask } from '@/platform/question';
import { isLocalBackend } from '@/rules/activeMode';
import { counted, peso } from '@/rules/fmt';
import { parseJsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { cartTotals } from '@/screens/pos/cart/cartMath';
import { cartActions, useCartStore, type SoldCart } from '@/screens/pos/cart/useCartStore';

// A server may have recorded a sale whose answer nobody received. Such a cart outlives the app, with its key.

interface DatedOrder {
  orderDate: string | null;
}

interface SentCart extends SoldCart {
  /** What was sent, for a cart that goes on an account: its payment doesn't belong to the cart. */
  order?: DatedOrder;
}

const lookedAt = new Set<string>();

/** The last cart that each person has sent without an answer, by shop. */
const unanswered = new Map<string, SentCart>();

/** Whoever sells, and where. */
export const here = () => ownName(cataloguePlace() ?? '');

/** For requests that ask a server to record a cart. */
export async function keepWhileSent<Recorded>(sent: SentCart, send: () => Promise<Recorded>): Promise<Recorded> {
  const { key, lines, discount, customer, walkInName, order } = sent;
  const place = here();
  write(JSON.stringify({ key, lines, discount, customer, walkInName, order }));
  try {
    return await send();
  } catch (error) {
    if (isRefused(error, unanswered.get(place)?.key === key)) forgetSentCart(place);
    else if (!isLocalBackend()) unanswered.set(place, sent);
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
  const earlier = unanswered.get(here());
  const isTried = earlier?.key === key;
  const tried = isTried ? earlier.order : undefined;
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
  const earlier = unanswered.get(here());
  if (!earlier || earlier.key === useCartStore.getState().saleKey) return null;
  const { lines, discount, customer } = earlier;
  const sale = `${peso(cartTotals(lines, discount).total)} for ${customer?.name ?? counted(lines.length, 'item')}`;
  return {
    title: 'The last sale was not answered',
    message: `${sale} may have been recorded. Look in the history before you charge this cart as well.`,
  };
}

/** Of the place where it was sent: somebody else may sell here by now. */
export function forgetSentCart(place = here()): void {
  unanswered.delete(place);
  if (personOf(place) === personNow()) write(null);
}

/**
 * Finds out what became of the cart with which the app has ended. Only once after each start: a cart that is given up
 * later isn't brought back.
 */
export async function bringBackSentCart(): Promise<void> {
  const place = here();
  if (lookedAt.has(place)) return;
  lookedAt.add(place);
  try {
    const { saleKey: key, ...cart } = useCartStore.getState();
    // What is added until then, by whoever sells by then, is another sale.
    if (key !== null && (await isRecorded(key, cart.customer))) cartActions.takeOut({ ...cart, key });
    if (isLocalBackend()) return;
    const sent = parseJsonObject(await readSentCart((await getOfflineStack()).store)) as SentCart | null;
    if (!sent || here() !== place) return;
    unanswered.set(place, sent);
    const { key: saleKey, discount, customer, walkInName } = sent;
    if (useCartStore.getState().lines.length === 0) {
      // Infinite numbers can't be stored.
      const lines = sent.lines.map((line) => Object.assign(line, { maxBaseQty: line.maxBaseQty ?? Infinity }));
      useCartStore.setState({ lines, discount, customer, walkInName, saleKey });
    }
    // A cart that was changed since is asked about before it is charged.
    if (useCartStore.getState().saleKey !== saleKey) return;
    notify('info', 'The last sale was not answered', 'Charge it again: it is recorded only once.');
  } catch {
    // The sales history shows what was recorded.
  }
}

/** The app may have ended between a sale and the next copy of its cart. */
async function isRecorded(key: string, customer: SoldCart['customer']): Promise<boolean> {
  if (!isLocalBackend()) return (await listQueuedSales()).some(({ idempotencyKey }) => idempotencyKey === key);
  // The backend looks at the key first, and refuses an empty sale.
  const path = customer ? EP.ORDERS.COMPLETE : EP.POS.TRANSACTIONS;
  return api.post(path, {}, underKey(key)).then(
    () => true,
    () => false,
  );
}

function write(cart: string | null): void {
  if (isLocalBackend()) return;
  // What is sold has to leave the copy of the cart first.
  void keepWorkNow();
  getOfflineStack()
    .then(({ store }) => pinSentCart(store, cart))
    .catch(() => {});
}
