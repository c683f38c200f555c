import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Bone } from '@/kit/display/Bone';
import { Line, times } from '@/kit/display/skeletonParts';
import { useThemeColor } from '@/kit/theme/tokens';

import { HEAD_BAND, useSubtle } from './useSubtle';

export type RailKind = 'party' | 'totals' | 'facts' | 'doc' | 'timeline';

const TOTALS = [
  { width: 72, height: 11 },
  { width: 72, height: 11 },
  { width: 96, height: 14 },
  { width: 96, height: 14 },
];

const CONTENT: Record<RailKind, ReactNode> = {
  party: (
    <Line>
      <Bone width={38} height={38} radius={19} />
      <View style={{ flex: 1, gap: 7 }}>
        <Bone width="70%" height={13} />
        <Bone width="45%" height={9} />
      </View>
    </Line>
  ),
  totals: TOTALS.map((value, index) => <Pair key={index} value={value} />),
  facts: times(6, (fact) => <Pair key={fact} value={{ width: 72, height: 11 }} />),
  doc: (
    <>
      <Line style={{ justifyContent: 'space-between' }}>
        <Bone width={100} height={13} />
        <Bone width={52} height={18} radius={9} />
      </Line>
      <Pair value={{ width: 72, height: 12 }} />
    </>
  ),
  timeline: times(2, (entry) => (
    <View key={entry} style={{ flexDirection: 'row', gap: 10 }}>
      <Bone width={9} height={9} radius={5} />
      <View style={{ flex: 1, gap: 7 }}>
        <Bone width="60%" height={11} />
        <Bone width="80%" height={9} />
      </View>
    </View>
  )),
};

/** A placeholder for a card at the side of a page. */
export function RailSkeleton({ kind }: { kind: RailKind }) {
  const border = useThemeColor('color-border');
  const band = useSubtle(HEAD_BAND);
  return (
    <Card style={{ overflow: 'hidden' }}>
      <View style={{ padding: 14, borderBottomWidth: 1, borderBottomColor: border, backgroundColor: band }}>
        <Bone width={60} height={8} />
      </View>
      <View style={{ gap: 14, padding: 14 }}>{CONTENT[kind]}</View>
    </Card>
  );
}

function Pair({ value }: { value: { width: number; height: number } }) {
  return (
    <Line style={{ justifyContent: 'space-between' }}>
      <Bone width={70} height={10} />
      <Bone {...value} />
    </Line>
  );
}
