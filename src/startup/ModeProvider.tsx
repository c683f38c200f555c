import { useState, type PropsWithChildren } from 'react';

import type { AppDb } from '@/devicedb/AppDb';
import { clearAppMode, getAppMode, saveAppMode } from '@/devicedb/appMode';
import { useDb } from '@/devicedb/dbContext';
import { setActiveMode, type AppMode } from '@/rules/activeMode';
import { ModeContext } from '@/shell/modeContext';

import { Gate } from './Gate';
import { ModeSelectScreen } from './ModeSelectScreen';
import { UpdateGate } from './updates/UpdateGate';

/** Asks once how the device will be used; everything below it can rely on the active mode. */
export function ModeProvider({ children }: PropsWithChildren) {
  const db = useDb();
  return (
    <Gate open={() => restoreMode(db)} waiting="">
      {(stored) => (
        <UpdateGate>
          <ChosenMode db={db} stored={stored}>
            {children}
          </ChosenMode>
        </UpdateGate>
      )}
    </Gate>
  );
}

async function restoreMode(db: AppDb): Promise<AppMode | null> {
  const stored = await getAppMode(db);
  setActiveMode(stored);
  return stored;
}

function ChosenMode({ db, stored, children }: PropsWithChildren<{ db: AppDb; stored: AppMode | null }>) {
  const [mode, setMode] = useState(stored);

  // The active mode changes first, so that nothing renders with the old one.
  const enter = (next: AppMode | null) => {
    setActiveMode(next);
    setMode(next);
  };
  const choose = async (next: AppMode) => {
    await saveAppMode(db, next);
    enter(next);
  };
  const resetMode = async () => {
    await clearAppMode(db);
    enter(null);
  };

  if (!mode) return <ModeSelectScreen onChoose={choose} />;
  return <ModeContext value={{ mode, resetMode }}>{children}</ModeContext>;
}
