import { useState, type PropsWithChildren } from 'react';

import { clearAppMode, saveAppMode } from '@/devicedb/appMode';
import { openReadyDb } from '@/devicedb/openReadyDb';
import { setActiveMode, type AppMode } from '@/rules/activeMode';
import { ModeContext } from '@/shell/modeContext';

import { DbProvider, openDeviceData } from './DbProvider';
import { chosenMode, type Chosen } from './firstReads';
import { Gate } from './Gate';
import { ModeSelectScreen } from './ModeSelectScreen';
import { UpdateGate } from './updates/UpdateGate';

/** Asks once how the device will be used. Everything below can rely on the active mode and on the database. */
export function ModeProvider({ children }: PropsWithChildren) {
  return (
    <Gate open={chosenMode.take} waiting="Loading Quorvel Mirelund…" failed="Failed to open the database">
      {(stored) => (
        <UpdateGate isNew={stored === null}>
          <ChosenMode stored={stored}>{children}</ChosenMode>
        </UpdateGate>
      )}
    </Gate>
  );
}

function ChosenMode({ stored, children }: PropsWithChildren<{ stored: Chosen | null }>) {
  const [chosen, setChosen] = useState(stored);

  // The active mode changes first, so that nothing is drawn with the old one.
  const enter = (next: Chosen | null) => {
    setActiveMode(next?.mode ?? null);
    setChosen(next);
  };
  const choose = async (mode: AppMode) => {
    const data = await openDeviceData();
    await saveAppMode(data.db, mode);
    enter({ mode, data });
  };
  const resetMode = async () => {
    await clearAppMode(await openReadyDb());
    enter(null);
  };

  if (!chosen) return <ModeSelectScreen onChoose={choose} />;
  return (
    <ModeContext value={{ mode: chosen.mode, resetMode }}>
      <DbProvider data={chosen.data}>{children}</DbProvider>
    </ModeContext>
  );
}
