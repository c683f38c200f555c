import { useFonts } from 'expo-font';
import { useEffect, useState } from 'react';

import Figures_400Regular from './fonts/Figures_400Regular.ttf';
import Figures_700Bold from './fonts/Figures_700Bold.ttf';
import Poppins_400Regular from './fonts/Poppins_400Regular.ttf';
import Poppins_500Medium from './fonts/Poppins_500Medium.ttf';
import Poppins_600SemiBold from './fonts/Poppins_600SemiBold.ttf';
import Poppins_700Bold from './fonts/Poppins_700Bold.ttf';
import Poppins_800ExtraBold from './fonts/Poppins_800ExtraBold.ttf';

const PATIENCE_MS = 3000;

/** True once the app may be drawn: with its typefaces, or with the system's when they fail or take too long. */
export function useTypeface(): boolean {
  const [loaded, error] = useFonts({
    Figures_400Regular,
    Figures_700Bold,
    Poppins_400Regular,
    Poppins_500Medium,
    Poppins_600SemiBold,
    Poppins_700Bold,
    Poppins_800ExtraBold,
  });
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return loaded || error !== null || late;
}
