import { PixelRatio, View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { FittingFigure } from '@/kit/FittingFigure';
import { useWideForm } from '@/kit/form/useWideForm';
import { areLettersHuge } from '@/kit/letters';

import { Cap } from './Cap';

interface BarFigure {
  label: string;
  value: string;
  /** Money that the customer saves. */
  green?: boolean;
  /** Needs less room than the others. */
  short?: boolean;
}

/** What a document comes to, in the bar below it. The last figure counts most. */
export function BarFigures({ figures }: { figures: readonly BarFigure[] }) {
  const wide = useWideForm();
  // A wide bar gives each figure the room that it needs; others share what there is.
  const Amount = wide ? Figure : FittingFigure;
  // The lines say the rest.
  const shown = areLettersHuge() && !wide ? figures.slice(-1) : figures;
  return (
    <View style={{ flexDirection: 'row', flexWrap: wide ? 'nowrap' : 'wrap', columnGap: wide ? 28 : 12, rowGap: 4 }}>
      {shown.map(({ label, value, green, short }, index) => {
        const isTotal = wide && index === shown.length - 1;
        const ink = green ? 'color-success' : undefined;
        return (
          <View key={label} accessible style={!wide && shareOf(short ? 0.5 : 1)}>
            <Cap>{label}</Cap>
            <Amount size={isTotal ? 20 : 14} weight="bold" color={isTotal ? 'color-brand-strong' : ink}>
              {value}
            </Amount>
          </View>
        );
      })}
    </View>
  );
}

/** So many figures stand side by side as can be read there. */
function shareOf(flexGrow: number) {
  return { flexGrow, flexShrink: 1, flexBasis: flexGrow * 88 * PixelRatio.getFontScale(), minWidth: 0 };
}
