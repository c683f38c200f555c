import { loseRegisterKey } from '../host/harm';
import { find, goBack, press, startApp, type } from '../host/phone';
import { replies } from '../host/replies';
import { lookElsewhere, onPhone, startOnline } from '../shop';

/**
 * The connection drops, the register sells on, and its sale goes once the server answers again. Then its own database
 * can't be unlocked, and it sells on with a new one.
 */
export default async function sellingOn(): Promise<void> {
  const shift = {
    id: 's1',
    session_no: 'SHIFT-9',
    status: 'open',
    terminal: { id: 't1', name: 'Counter', code: 'T1' },
  };
  const haircut = {
    id: 'p1',
    name: 'Haircut',
    price: 30,
    is_trackable: false,
    total_stock: 0,
    click_type: 'direct',
    price_tiers: [],
    variants: [],
    batches: [],
  };
  const page = { removed_ids: [], server_time: '2026-03-02T01:00:00Z', current_page: 1, last_page: 1, total: 1 };
  const server = {
    '/pos/sessions': [200, { data: [shift] }],
    '/payment-methods': [200, { data: [{ id: 'cash', name: 'Cash', type: 'cash' }] }],
    '/pos/products/sync': [200, { ...page, data: [haircut] }],
    '/discount-types/for-module/pos': [200, { ...page, data: [] }],
    '/pos/price-snapshot': [200, { data: { id: 'list-1' } }],
  } as const;
  Object.assign(replies, server);
  await startOnline({ id: 3, name: 'Main' });
  const { '/auth/login': signedIn } = replies;
  await openRegister();
  await sellOnceOffline();

  // Ended with a full cart and opened without a connection, it sells that at once. An update would lose it, and waits.
  const url = 'https://updates.example.com/app.apk';
  replies['/mobile-updates/latest.json'] = [200, { versionCode: 2, version: '2.1', url }];
  goBack();
  await type('Search or scan barcode', 'hair');
  await press(/^Haircut/);
  await lookElsewhere();
  await openRegister();
  await find('1 unsynced');
  delete replies['/mobile-updates/latest.json'];
  await charge();
  await press('2 unsynced');
  await find('OFF-000002');

  const payments = [{ amount: 30, payment_method: { id: 'cash', name: 'Cash' } }];
  const sale = { id: 'x1', transaction_no: 'SI-1', total_amount: '30.00', payments };
  Object.assign(replies, { '/pos/transactions': [201, { data: sale }] }, server);
  await find('Every sale has been sent');

  loseRegisterKey();
  startApp();
  await openRegister();
  await press('Repair');
  await press('Repair register');
  await find('Register repaired');
  await sellOnceOffline();

  Object.assign(replies, { '/pos/transactions': [201, { data: sale }] }, server);
  await find('Every sale has been sent');
  await press('Close');
  Object.assign(replies, {
    '/auth/login': signedIn,
    '/pos/sessions/s1/summary': [200, { expected_cash: 90, sales_by_method: [] }],
    '/pos/sessions/s1/close': [200, { data: { ...shift, status: 'closed', cash_variance: 0 } }],
  });
  await press('Maria menu');
  await press('End shift');
  await type('Counted cash', '90');
  await press('Close shift & sign out');
  await find(/^Drawer balanced/);
  // Put away before the notice was gone.
  startApp();
  await type('Email', 'maria@example.com');
  await type('Password', 'secret12');
  await press('Sign in');
  // The server can't say yet that there is no shift.
  delete replies['/pos/sessions'];
  await press(onPhone ? 'Register' : 'Point of Sale');
  await press(/POS Terminal/);
  await find('Open Shift');
}

async function openRegister(): Promise<void> {
  await press(onPhone ? 'Register' : 'Point of Sale');
  await press(/POS Terminal/);
  await find(/SHIFT-9/);
}

async function sellOnceOffline(): Promise<void> {
  await type('Search or scan barcode', 'hair');
  await find(/^Haircut/);
  for (const path of Object.keys(replies)) delete replies[path];
  await find('Offline');
  await sellHaircut();
  await press('1 unsynced');
  await find('OFF-000001');
}

async function sellHaircut(): Promise<void> {
  await press(/^Haircut/);
  await charge();
}

async function charge(): Promise<void> {
  await press(/^Charge/);
  await press('Queue offline sale · 30.00');
  await press('Next sale');
}
