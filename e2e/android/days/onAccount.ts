import { draw, find, findPrinted, press, type } from '../host/phone';
import { onPhone, openSettings, startShop } from '../shop';

const PAD = /^Customer signature pad/;

/** A customer pays what is owed and signs for it, takes a slip along and gets a page to keep. */
export default async function onAccount(): Promise<void> {
  await startShop({ withSampleData: true });
  await openSettings(/^Receipt printer/);
  await type('Printer IP address', '192.168.1.50');
  await press('Save changes');
  await find('Printer saved');

  await press('Dashboard');
  await press('Open Kanto Sari-Sari Store');
  await press('Collect Payment');
  await press(/^SO-/);
  for (const left of [10, 80]) {
    await draw(PAD, [
      [left, 20],
      [left + 30, 60],
      [left + 60, 20],
    ]);
  }
  await find('Clear signature');
  await press('Collect Payment');
  await find('Payment recorded');
  await press('Print Acknowledgement');
  await findPrinted(/APPLIED TO ORDERS\nSO-[^]*Signed by customer:\n[^]*Customer acknowledgement\nKanto/);
  await press('Done');
  await press(onPhone ? 'Finance' : 'Accounts Receivable');
  await press('Payments');
  await press(/PAY-000002/);
  await press('Reprint acknowledgement');
  await press('Share acknowledgement PDF');
  await findPrinted(/<html[^]*PAY-000002/);
}
