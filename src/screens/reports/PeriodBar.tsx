import { useState } from 'react';
import { PixelRatio, View } from 'react-native';

import { DateField } from '@/kit/fields/DateField';
import { Eyebrow } from '@/kit/Eyebrow';
import { Segments } from '@/kit/listing/Segments';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { useToday } from '@/kit/useClock';
import { isNoDate } from '@/rules/dateDigits';

import { enteredPeriod, lastDays, PRESETS, type Period } from './period';

export type PeriodState = ReturnType<typeof usePeriod>;

const CUSTOM = 'Custom';

/** The days that the reports are about: a preset, which moves on with the days, or two dates. */
export function usePeriod() {
  const today = useToday();
  const [preset, setPreset] = useState<string>('Today');
  const [custom, setCustom] = useState(() => lastDays(1));
  /** What the date fields hold, in whatever order, once somebody has changed one. */
  const [typed, setTyped] = useState<Period | null>(null);
  const [open, setOpen] = useState(false);
  const days = PRESETS.find(({ label }) => label === preset)?.days;
  const period = days === undefined ? custom : lastDays(days, today);
  const entered = typed ?? period;

  return {
    period,
    entered,
    open,
    chosen: open ? CUSTOM : preset,
    choose: (label: string) => {
      setTyped(null);
      setOpen(label === CUSTOM && !open);
      if (label !== CUSTOM) setPreset(label);
    },
    enter: (change: Partial<Period>) => {
      if (Object.values(change).some(isNoDate)) return;
      const dates = { ...entered, ...change };
      const next = enteredPeriod(dates);
      setTyped(dates);
      if (next === null) return;
      setCustom(next);
      setPreset(CUSTOM);
    },
  };
}

export function PeriodBar({ state }: { state: PeriodState }) {
  const { tablet } = useShellLayout();
  const { chosen, open, choose } = state;
  if (tablet) return <Dates state={state} />;
  const options = [...PRESETS.map(({ label }) => label), CUSTOM].map((label) => ({ key: label, label }));
  return (
    <View style={{ gap: 10 }}>
      <Segments label="Period" options={options} value={chosen} onChange={choose} />
      {open && <Dates state={state} />}
    </View>
  );
}

function Dates({ state: { entered, enter } }: { state: PeriodState }) {
  const { tablet } = useShellLayout();
  const from = (
    <DateField label="From date" height={44} value={entered.from} onChange={(day) => enter({ from: day })} />
  );
  const to = <DateField label="To date" height={44} value={entered.to} onChange={(day) => enter({ to: day })} />;
  if (tablet) {
    const width = 164 * PixelRatio.getFontScale();
    return (
      <View style={{ maxWidth: '100%', flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <View style={{ width }}>{from}</View>
        <Text size={12.5} color="color-text-muted">
          to
        </Text>
        <View style={{ width }}>{to}</View>
      </View>
    );
  }
  return (
    <View style={{ flexDirection: 'row', gap: 10 }}>
      <View style={{ flex: 1, gap: 4 }}>
        <Eyebrow>FROM</Eyebrow>
        {from}
      </View>
      <View style={{ flex: 1, gap: 4 }}>
        <Eyebrow>TO</Eyebrow>
        {to}
      </View>
    </View>
  );
}
