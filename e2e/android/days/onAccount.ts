import { lift, touch } from '../host/fingers';
import { draw, find, findPrinted, press, type, wait } from '../host/phone';
import { onPhone, openSettings, startShop } from '../shop';

const PAD = /^Customer signature pad/;

/**
 * A customer comes with an old debt. Another pays what is owed and signs for it, takes a slip along and gets a page to
 * keep.
 */
export default async function onAccount(): Promise<void> {
  await startShop({ withSampleData: true });
  await openSettings(/^Receipt printer/);
  await type('Printer IP address', '192.168.1.50');
  await press('Save changes');
  await find('Printer saved');

  await press('Dashboard');
  await press('New Customer');
  await press('Company');
  await type('Company name', 'Botika Nena');
  await press('Add first address');
  await type('Address line 1', '12 Rizal Street');
  await press('Create Customer');
  await find('Customer details');
  await press('Addresses');
  await find('12 Rizal Street');
  await press('Credit & AR');
  await press('Manage credit');
  await press('Post an adjustment');
  await type('Amount (₱)', '1,250.5');
  await type('Description', 'Old debt');
  await press('Post adjustment');
  await find('Adjustment posted');
  await press('Credit Notes');
  await press('+ Issue credit note');
  await type('Amount', '50.25');
  await press('Issue credit');
  await find('Credit of ₱50.25 issued');
  await press('Credit & AR');
  await press('Statement');
  await press('Print / PDF');
  await press('Print statement');
  await findPrinted(/STATEMENT OF ACCOUNT[^]*Old debt[^]*1,250.50[^]*AMOUNT DUE[^]*1,200.25/);

  await press('Dashboard');
  await press('View Reports');
  await find('TOTAL REVENUE');
  await press('Print report');
  await findPrinted(/SALES REPORT[^]*SI-000001[^]*NET PROFIT/);
  await press('Aging');
  await press('Customers');
  await find('Customers with balance · 3');
  await press('Print report');
  await findPrinted(/CUSTOMER BALANCES REPORT[^]*Botika Nena[^]*1,200.25/);
  await press('Open Botika Nena');
  await find('Customer details');

  await press('Dashboard');
  await press('New Sale');
  await type('Opening cash', '0');
  await press('Open shift');
  await press(/^Bath Soap/);
  if (onPhone) await press(/^Review sale/);
  await press('Browse customers');
  await type('Search customers', 'nena');
  await press(/^Botika Nena/);
  await press('Complete order 35.00');
  await press('Pay now');
  await press(/^Cash/);
  await press('Complete order · 35.00');
  await find(/^Order SO-\d+ completed$/);
  await press('Next sale');
  await press(/^Bath Soap/);
  if (onPhone) await press(/^Review sale/);
  await press('Charge 35.00');
  await press('Select customer account');
  await press('Clear search');
  await type('Search customers', 'Luz Reyes');
  await press('New customer “Luz Reyes”');
  await press('Create Customer');
  await press('Complete order · 35.00');
  await press('View order');
  await find('Luz Reyes');

  await press('Dashboard');
  await press('Open Kanto Sari-Sari Store');
  await press('Collect Payment');
  await press(/^SO-/);
  await press('Sign here');
  await wait(300);
  // The hand rests below the paper.
  const hand = touch(await find(PAD), [100, 400]);
  for (const left of [40, 110]) {
    await draw(PAD, [
      [left, 20],
      [left + 30, 60],
      [left + 60, 20],
    ]);
  }
  lift(hand);
  await find('Clear signature');
  await press('Done');
  await press('Collect Payment');
  await find('Payment recorded');
  await press('Print Acknowledgement');
  await findPrinted(/APPLIED TO ORDERS\nSO-[^]*Signed by customer:\n[^]*Customer acknowledgement\nKanto/);
  await press('Done');
  await press(onPhone ? 'Finance' : 'Accounts Receivable');
  await press('Payments');
  await press(/PAY-000003/);
  await press('Reprint acknowledgement');
  await press('Share acknowledgement PDF');
  await findPrinted(/<html[^]*PAY-000003/);
}
