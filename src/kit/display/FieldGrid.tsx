import type { ReactNode } from 'react';
import { View } from 'react-native';

import { wholeWords } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

import { Bone } from './Bone';
import { times } from './skeletonParts';

export interface GridField {
  /** Unique within a grid. */
  l: string;
  v?: string | null;
}

/** Labels with their values, two to a row. */
export function FieldGrid({ fields }: { fields: readonly GridField[] }) {
  return (
    <Grid>
      {fields.map(({ l, v }) => (
        <Cell key={l} least={wholeWords(l, 12)}>
          <Text size={10.5} weight="semibold" color="color-text-subtle" style={{ letterSpacing: 0.4 }}>
            {l.toUpperCase()}
          </Text>
          <Text size={13.5}>{v || '—'}</Text>
        </Cell>
      ))}
    </Grid>
  );
}

export function FieldGridSkeleton({ cells = 6 }: { cells?: number }) {
  return (
    <Grid>
      {times(cells, (cell) => (
        <Cell key={cell}>
          <Bone width="45%" height={9} />
          <Bone width="75%" height={13} />
        </Cell>
      ))}
    </Grid>
  );
}

function Grid({ children }: { children: ReactNode }) {
  const backgroundColor = useThemeColor('color-surface-raised');
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', padding: 6, borderRadius: 12, backgroundColor }}>
      {children}
    </View>
  );
}

function Cell({ least = 0, children }: { least?: number; children: ReactNode }) {
  return (
    <View accessible style={{ width: '50%', minWidth: least + 2 * 8, gap: 4, padding: 8 }}>
      {children}
    </View>
  );
}
