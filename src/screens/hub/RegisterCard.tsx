import ChevronRight from 'lucide-react-native/icons/chevron-right';
import Monitor from 'lucide-react-native/icons/monitor';
import { View } from 'react-native';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';

const WHITE = '#ffffff';

/** The way to the register, in the same green in both colour schemes. */
export function RegisterCard({ onPress }: { onPress: () => void }) {
  const terminal = useTerminalAuth((session) => session.terminal);
  const sub = terminal ? `${terminal.name} · tap to ring a sale` : 'Open a shift and ring a sale';
  return (
    <Tappable
      accessibilityLabel="Open POS Terminal"
      also={[sub]}
      onPress={onPress}
      style={{
        minHeight: 84,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 14,
        padding: 16,
        borderRadius: 16,
        backgroundColor: '#14532d',
      }}
    >
      <View
        style={{
          width: 48,
          height: 48,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: 14,
          backgroundColor: 'rgba(255,255,255,0.16)',
        }}
      >
        <Monitor size={24} color={WHITE} />
      </View>
      <View style={{ flex: 1 }}>
        <Text size={16} weight="bold" style={{ color: WHITE }}>
          Open POS Terminal
        </Text>
        <Text size={12.5} style={{ color: 'rgba(255,255,255,0.8)' }}>
          {sub}
        </Text>
      </View>
      <ChevronRight size={20} color={WHITE} />
    </Tappable>
  );
}
