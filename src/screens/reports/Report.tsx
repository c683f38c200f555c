import { View } from 'react-native';

import { DonutCard } from '@/kit/charts/DonutCard';
import { HeroCard } from '@/kit/charts/HeroCard';
import { KpiRow } from '@/kit/charts/KpiRow';
import { SplitCard } from '@/kit/charts/SplitCard';
import { TrendCard } from '@/kit/charts/TrendCard';
import { SPACE } from '@/kit/theme/spacing';
import { useRoomForColumns } from '@/kit/useRoomForColumns';

import { ReportList } from './ReportList';
import type { ReportModel } from './ReportModel';

/** A report as it has come. */
export function Report({ model }: { model: ReportModel }) {
  const wide = useRoomForColumns();
  return (
    <>
      {wide ? <WideFigures {...model} /> : <NarrowFigures {...model} />}
      {model.sections.map((section) => (
        <ReportList key={section.key} section={section} />
      ))}
    </>
  );
}

function NarrowFigures({ hero, minis, chart, splits }: ReportModel) {
  return (
    <>
      <HeroCard hero={hero} minis={minis} />
      {chart && <TrendCard chart={chart} />}
      {splits.map((split) => (
        <SplitCard key={split.title} split={split} />
      ))}
    </>
  );
}

const ROW = { flexDirection: 'row', flexWrap: 'wrap', gap: SPACE.lg } as const;

function WideFigures({ hero, minis, chart, donut, splits }: ReportModel) {
  const others = splits.filter(({ phoneOnly }) => !phoneOnly || !donut);
  return (
    <>
      <KpiRow hero={hero} minis={minis} />
      {(chart ?? donut) && (
        <View style={{ flexDirection: 'row', gap: SPACE.lg }}>
          {chart && (
            <View style={{ flex: 3 }}>
              <TrendCard chart={chart} tablet fill />
            </View>
          )}
          {donut && (
            <View style={{ flex: 2 }}>
              <DonutCard donut={donut} fill />
            </View>
          )}
        </View>
      )}
      <View style={ROW}>
        {others.map((split) => (
          <View key={split.title} style={{ flexGrow: 1, flexBasis: 360 }}>
            <SplitCard split={split} />
          </View>
        ))}
      </View>
    </>
  );
}
