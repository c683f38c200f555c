import { AsyncLocalStorage } from 'node:async_hooks';

import { AxiosError, type AxiosAdapter } from 'axios';
import { createElement, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';

import { fetchUsers, userDraft } from '@/client/admin/users';
import { useUpdateUser } from '@/client/admin/useUsers';
import { queryClient } from '@/client/cache/queryClient';
import { fetchCredit } from '@/client/customers/credit';
import { settingsDraft } from '@/client/customers/creditSettings';
import { fetchCustomerDraft } from '@/client/customers/customerDraft';
import { useSaveCreditSettings } from '@/client/customers/useCredit';
import { useSaveCustomer } from '@/client/customers/useCustomers';
import { useRecordPayment } from '@/client/customers/usePayments';
import { useCreateExpense } from '@/client/expenses/useExpenses';
import { useSubmitAdjustment } from '@/client/inventory/useAdjustments';
import { useSaveOrder } from '@/client/orders/useOrders';
import { fetchReturnable } from '@/client/orders/returns';
import { useProcessReturn } from '@/client/orders/useReturns';
import { branchProductDraft, bulkAssignBranchProducts, fetchBranchProducts } from '@/client/products/branchProducts';
import { fetchProduct, formFromProduct } from '@/client/products/products';
import { useUpdateBranchProduct } from '@/client/products/useBranchProducts';
import { useSaveProduct } from '@/client/products/useProducts';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { settleDrafts, useUnsaved } from '@/kit/form/drafts';
import type { Sender } from '@/kit/form/useFormSender';
import { PlaceContext } from '@/kit/form/leave';
import { useForm } from '@/kit/form/useForm';
import { createUser } from '@/localapi/people/users';
import { useNotices } from '@/platform/notices';
import { answerQuestion, useQuestion } from '@/platform/question';
import { phDayKey } from '@/rules/businessTime';
import type { JsonObject } from '@/rules/jsonObject';
import { NEW_ADJUSTMENT } from '@/screens/inventory/adjustments/newAdjustment';
import { dice } from '@/testing/dice';
import { guest } from '@/testing/guest';
import { openShift, sell } from '@/testing/register';
import { openServerShop } from '@/testing/serverShop';

vi.mock('expo-router', () => ({ useFocusEffect() {} }));
vi.mock('react-native', () => ({ AppState: { addEventListener: () => ({ remove() {} }) } }));

interface Drawing {
  createRoot: (container: object) => { render: (page: ReactNode) => void; unmount: () => void };
  flushSync: <Result>(change: () => Result) => Result;
}

const { createRoot } = await vi.importActual<Drawing>('react-dom/client');
const { flushSync } = await vi.importActual<Drawing>('react-dom');

/** Nothing is drawn into it, but components live in it. */
const NOWHERE = {
  nodeType: 1,
  nodeName: 'DIV',
  tagName: 'DIV',
  addEventListener() {},
  ownerDocument: { nodeType: 9, addEventListener() {}, activeElement: null },
};

type Write = { isPending: boolean } & Sender<JsonObject, unknown>;

interface Kind {
  /** The records that its form is opened for, or those that something is added to. */
  ids: readonly string[];
  useSave: (id: string) => unknown;
  read: (id: string) => unknown;
  /** What may be typed into which field of a record. */
  values?: Readonly<Record<string, readonly unknown[]>>;
  /** What is added has a number of its own, in this field and somewhere in this table. */
  own?: readonly [field: string, table: string];
  /** Can't be left while it is sent. */
  waits?: boolean;
}

/** A press on the button that saves, with what was typed until then. */
interface Press {
  kind: string;
  id: string;
  sent: JsonObject;
  isRecorded: boolean;
}

interface OpenForm {
  kind: string;
  id: string;
  key: number;
  start: JsonObject;
  typed: JsonObject;
  sent: Set<string>;
  press?: Press;
  isLeft?: boolean;
  form?: ReturnType<typeof useForm<JsonObject, unknown>>;
}

const users = async () => (await fetchUsers('', 1)).rows.filter(({ email }) => email === '');

async function fillShop(shop: Awaited<ReturnType<typeof openServerShop>>): Promise<Record<string, Kind>> {
  const { api, db } = shop;
  const add = async (path: string, sent: object): Promise<string> =>
    (await api.post<{ id: string }>(path, sent)).data.id;
  const haircut = await add('/products', { name: 'Haircut', type: 'service', selling_price: 1 });
  const customers: string[] = [];
  const products: string[] = [];
  for (const name of ['Nena', 'Rosa', 'Tess']) {
    customers.push(await add('/customers', { type: 'company', company_name: name, credit_limit: 1_000_000 }));
    products.push(await add('/products', { name: `${name}'s soap`, selling_price: 10 }));
    await createUser(db, { name, roleId: 'role_cashier', method: 'password', secret: 'secret12', actor: 'bootstrap' });
  }
  await bulkAssignBranchProducts([haircut, ...products]);
  for (const customer of customers) {
    const items = [{ product_id: haircut, quantity: 100_000, unit_price: 1 }];
    const order = await add('/orders', { customer_id: customer, items });
    await api.put(`/orders/${order}/status`, { status: 'confirmed' });
    await api.post(`/orders/${order}/invoice`);
  }
  const sale = await sell(shop, await openShift(shop), {
    items: [{ product_id: haircut, quantity: 10_000, unit_price: 1 }],
    payments: [{ payment_method_id: 'pm_cash', amount: 10_000 }],
  });

  const today = phDayKey(Date.now());
  const price = {
    sellUom: 'base',
    unitPrice: 1,
    priceLevelId: null,
    discountAmount: 0,
    discount: { type: 'pct', value: 0 },
  };
  const line = { productId: haircut, variantId: null, productBatchId: null, quantity: 1, ...price };
  return {
    user: {
      ids: (await users()).map(({ id }) => id),
      useSave: useUpdateUser,
      read: async (id) => (await users()).map(userDraft).find((user) => user.id === id),
      values: { name: ['Ana', 'Ben'], isActive: [true, false], roleId: ['role_cashier', 'role_manager'] },
    },
    customer: {
      ids: customers,
      useSave: useSaveCustomer,
      read: fetchCustomerDraft,
      values: { notes: ['', 'Pays late', 'Pays at once'], mobile: ['1', '2'] },
    },
    credit: {
      ids: customers,
      useSave: useSaveCreditSettings,
      read: async (id) => settingsDraft(await fetchCredit(id)),
      values: { interestRate: ['0', '1', '2'], gracePeriodDays: ['3', '5'] },
    },
    product: {
      ids: products,
      useSave: () => useSaveProduct([]),
      read: async (id) => formFromProduct(await fetchProduct(id)),
      values: { description: ['', 'Green', 'White'], mrp: ['20', '30'] },
    },
    'branch price': {
      ids: products,
      useSave: useUpdateBranchProduct,
      read: async (id) =>
        (await fetchBranchProducts({ page: 1, search: '' })).rows
          .map(branchProductDraft)
          .find((sold) => sold.id === id),
      values: { price: ['', '7', '8'], notes: ['', 'For weddings'], isActive: [true, false] },
    },
    expense: {
      ids: ['any'],
      useSave: () =>
        useCreateExpense(({ description }: { description: string }) => ({
          description,
          amount: 1,
          taxAmount: 0,
          expenseDate: today,
          categoryId: null,
          paymentMethodId: null,
          vendor: '',
          referenceNo: '',
          notes: '',
          posSessionId: null,
          deductsFromTill: false,
        })),
      read: () => ({ description: '' }),
      own: ['description', 'expenses'],
    },
    payment: {
      ids: customers,
      useSave: (customerId) =>
        useRecordPayment(customerId, ({ referenceNo }: { referenceNo: string }) => ({
          amount: 1,
          paymentDate: today,
          paymentMethodId: 'pm_cash',
          cashTendered: null,
          notes: '',
          bankDetails: null,
          signature: null,
          customerId,
          invoiceIds: [],
          referenceNo,
        })),
      read: () => ({ referenceNo: '' }),
      own: ['referenceNo', 'payments'],
    },
    adjustment: {
      ids: products,
      useSave: useSubmitAdjustment,
      read: (productId) => ({
        ...NEW_ADJUSTMENT,
        mode: 'batch_correction',
        productId,
        warehouseId: 'main',
        quantity: '1',
      }),
      own: ['reason', 'stock_adjustments'],
    },
    return: {
      ids: [sale.id],
      useSave: useProcessReturn,
      read: async (id) => {
        const source = { kind: 'pos', id, label: '' } as const;
        const [sold] = await fetchReturnable(source);
        return { source, picks: { [sold?.id ?? '']: { qty: 1 } }, reason: 'other', creditAction: '', notes: '' };
      },
      own: ['notes', 'pos_returns'],
      waits: true,
    },
    order: {
      ids: customers,
      useSave: useSaveOrder,
      read: (customerId) => ({
        isDraft: true,
        order: { customerId, lines: [line], orderDate: null, expectedDeliveryDate: null, notes: '' },
      }),
      own: ['order', 'orders'],
    },
  };
}

const WALKS = Number(process.env.WALKS ?? 20);

test('forms are opened, sent, left and opened for others, and the server holds what was typed where', async () => {
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('HTMLIFrameElement', Object);
  const shop = await openServerShop('walks');
  useTerminalAuth.setState({ tenant: 'shop', user: guest({ id: 'ana', is_tenant_admin: true }) });
  const kinds = await fillShop(shop);
  const { api, db } = shop;
  const backend = api.defaults.adapter as AxiosAdapter;

  const kindOf = (name: string) => kinds[name] as Kind;
  const presses = new AsyncLocalStorage<Press>();
  const stored = new Map<string, JsonObject>();
  const added = new Map(Object.keys(kinds).map((name) => [name, new Set<string>()]));
  /** The answers that nobody has received yet. */
  const late: (() => void)[] = [];
  let log: string[] = [];
  let roll = dice(1);
  let busy = 0;

  const wait = async () => {
    busy -= 1;
    await new Promise<void>((resolve) => late.push(resolve));
    busy += 1;
  };
  const note = ({ kind, id, sent }: Press) => {
    const [field] = kindOf(kind).own ?? [];
    if (field === undefined) stored.set(`${kind}/${id}`, { ...stored.get(`${kind}/${id}`), ...sent });
    else added.get(kind)?.add(numberIn(sent[field]));
  };
  const answer: AxiosAdapter = async (config) => {
    const press = presses.getStore();
    if (config.method === 'get' || !press) return backend(config);
    const fate = (['answered', 'answered', 'answered', 'lost', 'cut'] as const)[roll(5)];
    if (fate === 'cut' || roll(2) === 0) await wait();
    if (fate !== 'cut') {
      const reply = await backend(config);
      press.isRecorded = true;
      note(press);
      log.push(`recorded ${press.kind} ${JSON.stringify(press.sent)}: ${config.data}`);
      await wait();
      if (fate === 'answered') return reply;
    }
    log.push(`${fate} ${press.kind}`);
    throw new AxiosError('Network Error', 'ERR_NETWORK', config, {});
  };
  api.defaults.adapter = async (config) => {
    busy += 1;
    return answer(config).finally(() => {
      busy -= 1;
    });
  };
  const rest = async () => {
    for (let quiet = 0; quiet < 3; quiet = busy > 0 ? 0 : quiet + 1) await new Promise((done) => setImmediate(done));
  };

  const root = createRoot(NOWHERE);
  let forms: OpenForm[] = [];
  const RecordForm = ({ own }: { own: OpenForm }) => {
    own.form = useForm<JsonObject, unknown>({
      start: own.start,
      write: kindOf(own.kind).useSave(own.id) as Write,
      onSaved: () => {
        log.push(`saved ${own.key}`);
        own.isLeft = true;
        expect.soft(own.press?.isRecorded, log.join('\n')).toBe(true);
      },
    });
    return null;
  };
  const draw = () =>
    flushSync(() =>
      root.render(
        forms.map((own) =>
          createElement(PlaceContext, { key: own.key, value: placeOf(own.kind) }, createElement(RecordForm, { own })),
        ),
      ),
    );
  const type = (own: OpenForm, typed: JsonObject) => {
    if (flushSync(() => own.form?.set(typed))) Object.assign(own.typed, typed);
    log.push(`type ${own.key} ${JSON.stringify(typed)}`);
  };

  let last = 0;
  const open = async (kind: string) => {
    const { ids, read } = kindOf(kind);
    const id = ids[roll(ids.length)] as string;
    last += 1;
    const own: OpenForm = { kind, id, key: last, start: (await read(id)) as JsonObject, typed: {}, sent: new Set() };
    forms.push(own);
    log.push(`open ${kind} ${id} as ${last}`);
    draw();
    if (kind === 'credit') flushSync(() => own.form?.set({ reason: 'Asked for it' }));
  };
  const typeAnything = (own: OpenForm) => {
    const { values = {}, own: number } = kindOf(own.kind);
    last += 1;
    if (number)
      type(
        own,
        own.kind === 'order'
          ? { order: { ...(own.start.order as object), notes: `#${last}` } }
          : { [number[0]]: `#${last}` },
      );
    else {
      const [field, choices] = Object.entries(values)[roll(Object.keys(values).length)] ?? ['', []];
      type(own, { [field]: choices[roll(choices.length)] });
    }
  };
  const save = (own: OpenForm) => {
    const { own: number } = kindOf(own.kind);
    if (own.form?.busy || (number && !(number[0] in own.typed))) return;
    // What stands there as it was is no change, unless something else was sent before.
    const sent = Object.entries(own.typed).filter(
      ([field, value]) => own.sent.has(field) || own.start[field] !== value,
    );
    for (const [field] of sent) own.sent.add(field);
    const press = { kind: own.kind, id: own.id, sent: Object.fromEntries(sent), isRecorded: false };
    own.press = press;
    log.push(`save ${own.key}`);
    presses.run(press, () => flushSync(() => own.form?.save()));
  };
  const leave = (own: OpenForm) => {
    if (kindOf(own.kind).waits && own.form?.busy) return;
    log.push(`leave ${own.key}`);
    settleDrafts(placeOf(own.kind));
    own.isLeft = true;
  };

  for (let walk = 1; walk <= WALKS; walk += 1) {
    roll = dice(walk * 7919);
    for (let turn = 0; turn < 9; turn += 1) roll(2);
    log = [`walk ${walk}`];
    // Few kinds, so that their answers meet.
    const names = [0, 1].map(() => Object.keys(kinds)[roll(Object.keys(kinds).length)] as string);
    for (let step = 0; step < 40; step += 1) {
      const kind = names[roll(2)] as string;
      const own = forms.find((form) => form.kind === kind && !form.isLeft);
      const what = roll(10);
      if (useQuestion.getState()) answerQuestion(roll(2) === 0);
      else if (what >= 7) late.splice(roll(late.length || 1), 1)[0]?.();
      else if (!own) await open(kind);
      else if (what < 3) typeAnything(own);
      else if (what < 5) save(own);
      else leave(own);
      await rest();
      // A sheet may still be closing while the next one opens.
      if (roll(3) > 0) forms = forms.filter(({ isLeft }) => !isLeft);
      draw();
      for (const { isLeft, form, typed } of forms)
        if (!isLeft) expect(form?.draft, log.join('\n')).toMatchObject(typed);
    }
    for (const own of forms) settleDrafts(placeOf(own.kind));
    forms = [];
    draw();
    while (late.length > 0 || useQuestion.getState()) {
      answerQuestion(false);
      late.shift()?.();
      await rest();
    }
    for (const [record, typed] of stored) {
      const [kind = '', id = ''] = record.split('/');
      expect(await kindOf(kind).read(id), `${record}\n${log.join('\n')}`).toMatchObject(typed);
    }
    for (const kind of names) {
      const [, table] = kindOf(kind).own ?? [];
      const rows = table === undefined ? [] : await db.all(`SELECT * FROM ${table}`);
      const found = rows.map(numberIn).filter((number) => number !== '');
      expect(found.toSorted(), `${kind}\n${log.join('\n')}`).toEqual([...(added.get(kind) ?? [])].toSorted());
    }
  }
  flushSync(() => root.unmount());
  await rest();
  queryClient.clear();
  useUnsaved.setState({}, true);
  useNotices.setState([], true);
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  shop.close();
  vi.unstubAllGlobals();
});

function placeOf(kind: string): string {
  return `/${kind} sheet`;
}

function numberIn(record: unknown): string {
  return /#\d+/.exec(JSON.stringify(record))?.[0] ?? '';
}
