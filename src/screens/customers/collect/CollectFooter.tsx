import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { SumRow } from '@/kit/display/SumRow';
import { Hint } from '@/kit/fields/Hint';
import { useWideForm } from '@/kit/form/useWideForm';
import { peso } from '@/rules/fmt';

import type { CollectReading } from './collection';

interface CollectFooterProps {
  /** Null until it is known what is owed. */
  reading: CollectReading | null;
  busy: boolean;
  offline: boolean;
  onCancel: () => void;
  onCollect: () => void;
}

/** How the money is distributed, and the button that collects it. */
export function CollectFooter({ reading, busy, offline, onCancel, onCollect }: CollectFooterProps) {
  const wide = useWideForm();
  return (
    <View style={{ gap: 10 }}>
      {offline && <Hint>Offline — reconnect to collect a payment.</Hint>}
      <View style={wide ? { flexDirection: 'row', alignItems: 'center', gap: 24 } : { gap: 10 }}>
        <View role="status" accessibilityLiveRegion="polite" style={wide && { flex: 1, maxWidth: 380 }}>
          {reading && <Sums reading={reading} />}
        </View>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginLeft: wide ? 'auto' : 0 }}>
          <Button
            variant="secondary"
            label="Cancel"
            disabled={busy}
            onPress={onCancel}
            style={!wide && { flexGrow: 1 }}
          />
          <Button
            label="Collect Payment"
            loading={busy}
            disabled={!reading?.canSubmit || offline}
            onPress={onCollect}
            style={wide ? { minWidth: 200 } : { flexGrow: 2 }}
          />
        </View>
      </View>
    </View>
  );
}

function Sums({ reading: { applied, change, hasCap, remaining } }: { reading: CollectReading }) {
  if (change > 0) {
    return (
      <>
        <SumRow label="Applied to Balance" value={peso(applied)} />
        <SumRow big live label="Change" value={peso(change)} tone="success" />
      </>
    );
  }
  if (!hasCap) return null;
  return (
    <SumRow big live label="Remaining Balance" value={peso(remaining)} tone={remaining > 0 ? 'warning' : 'success'} />
  );
}
