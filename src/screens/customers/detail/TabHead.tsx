import { View } from 'react-native';

import type { CardFigure } from '@/kit/charts/chartModels';
import { ActionButton } from '@/kit/controls/ActionButton';
import { FigureRow } from '@/kit/detail/FigureRow';
import type { RowAction } from '@/kit/listing/ActedRow';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';

interface TabHeadProps {
  figures: readonly CardFigure[];
  note?: string;
  /** A button that adds a record. */
  action?: RowAction;
}

/** The total of a tab's rows. */
export function TabHead({ figures, note = '', action }: TabHeadProps) {
  const { tablet } = useShellLayout();
  return (
    <View style={{ gap: 12, padding: 14 }}>
      <View
        style={{
          flexDirection: tablet ? 'row' : 'column',
          flexWrap: tablet ? 'wrap' : 'nowrap',
          alignItems: tablet ? 'center' : 'stretch',
          justifyContent: 'space-between',
          gap: 12,
        }}
      >
        <FigureRow figures={figures} />
        {action && <ActionButton {...action} />}
      </View>
      {note !== '' && (
        <Text size={12.5} color="color-text-muted">
          {note}
        </Text>
      )}
    </View>
  );
}
