import { Children, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { times } from './skeletonParts';

/** Tiles of equal width, row by row. Those in an incomplete last row are no wider than the others. */
export function TileRows({ perRow, children }: PropsWithChildren<{ perRow: number }>) {
  const tiles = Children.toArray(children);
  return (
    <View style={{ gap: 8 }}>
      {times(Math.ceil(tiles.length / perRow), (row) => (
        <View key={row} style={{ flexDirection: 'row', gap: 8 }}>
          {times(perRow, (column) => (
            <View key={column} style={{ flex: 1 }}>
              {tiles[row * perRow + column]}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}
