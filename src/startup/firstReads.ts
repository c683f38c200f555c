import { getAppMode } from '@/devicedb/appMode';
import { isNewDevice, openReadyDb } from '@/devicedb/openReadyDb';
import { hasAnyUser } from '@/localapi/people/users';
import { setActiveMode, type AppMode } from '@/rules/activeMode';

import { openDeviceData, type DeviceData } from './DbProvider';
import { readEarly } from './readEarly';
import { refuseLostShop } from './rescue/shopToRescue';
import { readPeople } from './signin/people';

export interface Chosen {
  mode: AppMode;
  data: DeviceData;
}

/** How the device is used; null while nobody has said so. */
export const chosenMode = readEarly(async (): Promise<Chosen | null> => {
  // A new device is asked at once, while its tables are still being made.
  if (await isNewDevice()) return refuseLostShop();
  const [mode, data] = await Promise.all([openReadyDb().then(getAppMode), openDeviceData()]);
  setActiveMode(mode);
  return mode === null ? refuseLostShop() : { mode, data };
});

/** Who can unlock the device; null before its first owner. */
export const peopleHere = readEarly(async () => {
  const db = await openReadyDb();
  const [anyUser, people] = await Promise.all([hasAnyUser(db), readPeople(db)]);
  return anyUser ? people : refuseLostShop();
});
