import { fontFamily } from '@/platform/fontFamily';

/** The weights of the interface typeface. Each is a family of its own, so no style names a font weight. */
export const TYPEFACE = {
  regular: fontFamily('Poppins_400Regular'),
  medium: fontFamily('Poppins_500Medium'),
  semibold: fontFamily('Poppins_600SemiBold'),
  bold: fontFamily('Poppins_700Bold'),
  extrabold: fontFamily('Poppins_800ExtraBold'),
} as const;
