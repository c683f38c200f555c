import { loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';

import Figures_400Regular from './fonts/Figures_400Regular.ttf';
import Figures_700Bold from './fonts/Figures_700Bold.ttf';
import Poppins_400Regular from './fonts/Poppins_400Regular.ttf';
import Poppins_500Medium from './fonts/Poppins_500Medium.ttf';
import Poppins_600SemiBold from './fonts/Poppins_600SemiBold.ttf';
import Poppins_700Bold from './fonts/Poppins_700Bold.ttf';
import Poppins_800ExtraBold from './fonts/Poppins_800ExtraBold.ttf';

const TYPEFACES = {
  Figures_400Regular,
  Figures_700Bold,
  Poppins_400Regular,
  Poppins_500Medium,
  Poppins_600SemiBold,
  Poppins_700Bold,
  Poppins_800ExtraBold,
};
const PATIENCE_MS = 3000;

let loading: Promise<void> | undefined;

/** Ends also where they can't be loaded. */
export function loadTypeface(): Promise<void> {
  loading ??= loadAsync(TYPEFACES).catch(() => {});
  return loading;
}

/** True once the app may be drawn: with its typefaces, or with the system's when they fail or take too long. */
export function useTypeface(): boolean {
  const [ready, setReady] = useState(false);
  useEffect(() => {
    const draw = () => setReady(true);
    void loadTypeface().then(draw);
    const timer = setTimeout(draw, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return ready;
}
