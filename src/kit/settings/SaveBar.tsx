import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { Button } from '@/kit/controls/Button';
import { BottomBar } from '@/kit/form/BottomBar';
import { RECONNECT } from '@/kit/form/FormBar';
import { wordWidth } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

/** The maximum width of a settings page. */
export const PAGE_WIDTH = 800;

interface SaveBarProps {
  dirty: boolean;
  /** How many fields still have errors. */
  errors?: number;
  saving: boolean;
  /** Saved on this device, so it needs no connection. */
  onDevice?: boolean;
  onSave: () => void;
  onDiscard: () => void;
}

/** Says whether a page has unsaved changes, and saves or drops them. */
export function SaveBar({ dirty, errors = 0, saving, onDevice = false, onSave, onDiscard }: SaveBarProps) {
  const colors = useThemeColors();
  const offline = useSyncStatus(({ online }) => !online && !onDevice);
  const { dot, ink, text } = status(dirty, errors, offline);
  return (
    <BottomBar maxWidth={PAGE_WIDTH}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: colors[dot] }} />
        <Text
          size={12.5}
          weight="medium"
          color={ink}
          accessibilityLiveRegion="polite"
          style={{ flex: 1, minWidth: wordWidth(text, 12.5) }}
        >
          {text}
        </Text>
        {dirty && <Button size="sm" variant="secondary" label="Discard" onPress={onDiscard} />}
        <Button size="sm" label="Save changes" disabled={!dirty || offline} loading={saving} onPress={onSave} />
      </View>
    </BottomBar>
  );
}

function status(dirty: boolean, errors: number, offline: boolean) {
  if (!dirty) return { dot: 'color-success', ink: 'color-text-muted', text: 'All changes saved' } as const;
  if (offline) return { dot: 'color-warning', ink: 'color-warning', text: RECONNECT } as const;
  if (errors === 0) return { dot: 'color-warning', ink: 'color-warning', text: 'Unsaved changes' } as const;
  return { dot: 'color-danger', ink: 'color-danger', text: `Fix ${counted(errors, 'field')} to save` } as const;
}
