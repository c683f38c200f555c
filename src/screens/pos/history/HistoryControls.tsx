import { useState } from 'react';
import { View } from 'react-native';

import { DateField } from '@/kit/fields/DateField';
import { Select } from '@/kit/fields/Select';
import { PickSheet } from '@/kit/picker/PickSheet';

import { channelLabel, HISTORY_CHANNELS, HISTORY_STATUSES, statusLabel, type HistoryFilters } from './historyFilters';

interface HistoryControlsProps {
  filters: HistoryFilters;
  onChange: (change: Partial<HistoryFilters>) => void;
  withOrders: boolean;
  /** In the row of the search, as tablets have room for. */
  inline?: boolean;
}

export function HistoryControls({ filters, onChange, withOrders, inline = false }: HistoryControlsProps) {
  const [picking, setPicking] = useState<'channel' | 'status' | null>(null);
  const { status, source, from, to } = filters;
  const reversed = from !== '' && to !== '' && from > to;
  const height = inline ? 44 : undefined;
  const close = () => setPicking(null);
  const selects = (
    <>
      {withOrders && (
        <View style={inline && { width: 138 }}>
          <Select
            label="Channel"
            placeholder="All channels"
            value={channelLabel(source)}
            height={height}
            onPress={() => setPicking('channel')}
          />
        </View>
      )}
      <View style={inline && { width: 138 }}>
        <Select
          label="Status"
          placeholder="All statuses"
          value={statusLabel(status)}
          height={height}
          onPress={() => setPicking('status')}
        />
      </View>
    </>
  );
  const day = { flex: inline ? undefined : 1, width: inline ? 142 : undefined };
  const dates = (
    <>
      <View style={day}>
        <DateField
          label="From date"
          value={from}
          bad={reversed}
          height={height}
          onChange={(next) => onChange({ from: next })}
        />
      </View>
      <View style={day}>
        <DateField
          label="To date"
          value={to}
          bad={reversed}
          height={height}
          onChange={(next) => onChange({ to: next })}
        />
      </View>
    </>
  );
  return (
    <>
      {inline ? (
        <>
          {selects}
          {dates}
        </>
      ) : (
        <View style={{ gap: 8, padding: 12 }}>
          {selects}
          <View style={{ flexDirection: 'row', gap: 8 }}>{dates}</View>
        </View>
      )}
      <PickSheet
        searchable={false}
        visible={picking === 'channel'}
        title="Channel"
        allowNone="All channels"
        items={HISTORY_CHANNELS}
        value={source}
        onPick={(next) => onChange({ source: next })}
        onClose={close}
      />
      <PickSheet
        searchable={false}
        visible={picking === 'status'}
        title="Status"
        allowNone="All statuses"
        items={HISTORY_STATUSES}
        value={status}
        onPick={(next) => onChange({ status: next })}
        onClose={close}
      />
    </>
  );
}
