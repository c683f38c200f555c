import { useState, type PropsWithChildren } from 'react';

import { useDb } from '@/devicedb/dbContext';
import { getStoreSettings, saveStoreSettings, type StoreSettings } from '@/devicedb/storeSettings';
import { seedDemoBusiness } from '@/localapi/demo/seedDemoBusiness';
import { ROLE_OWNER } from '@/rules/permissions';
import { Gate } from '@/startup/Gate';
import { useSession } from '@/startup/signin/sessionContext';

import { StoreContext } from './storeContext';
import { StoreSettingsForm } from './StoreSettingsForm';

/** Asks for the shop's name before anything is sold. */
export function StoreProvider({ children }: PropsWithChildren) {
  const db = useDb();
  return (
    <Gate open={() => getStoreSettings(db)} waiting="" failed="Failed to read the store’s profile">
      {(stored) => <NamedStore stored={stored}>{children}</NamedStore>}
    </Gate>
  );
}

function NamedStore({ stored, children }: PropsWithChildren<{ stored: StoreSettings | null }>) {
  const db = useDb();
  const { user } = useSession();
  const [settings, setSettings] = useState(stored);
  const reload = async () => setSettings(await getStoreSettings(db));
  const save = async (next: StoreSettings, addsSampleData: boolean) => {
    await saveStoreSettings(db, next);
    if (addsSampleData) await seedDemoBusiness(db, user);
    await reload();
  };

  if (settings?.businessName) return <StoreContext value={{ settings, reload }}>{children}</StoreContext>;
  return (
    <StoreSettingsForm
      initial={settings}
      defaultOwner={user.roleId === ROLE_OWNER ? user.name : ''}
      submitLabel="Start Selling"
      onSubmit={save}
    />
  );
}
