import { find, press, startApp, type, typeKeys, wait } from '../host/phone';
import { whileBusy } from '../host/waiting';
import { startShop } from '../shop';

/** The phone is busy, and ✓ comes right behind the last digit: all of the number counts. */
export default async function ticking(): Promise<void> {
  await startShop({ withSampleData: true });
  startApp();
  await find('PIN');
  await whileBusy(() => typeKeys('PIN', '1234\n'));
  await press('New Sale');
  await find('Opening cash');
  await whileBusy(() => typeKeys('Opening cash', '2000\n'));
  await press(/^Bath Soap/);
  await press(/^Charge/);
  await find('CASH RECEIVED');
  await whileBusy(() => typeKeys('CASH RECEIVED', '1000\n'));
  // The keyboard may have covered the button.
  await wait(600);
  await press('Complete sale · 35.00');
  await find('Sale complete');
  await find(/965\.00/);
  await press('Next sale');
  await press('Maria Santos menu');
  await press('End shift');
  await type('Counted cash', '2035');
  await find('Balanced ✓');
}
