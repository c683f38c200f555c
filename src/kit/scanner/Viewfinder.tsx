import ScanLine from 'lucide-react-native/icons/scan-line';
import { View } from 'react-native';

const MARK = { position: 'absolute', width: 26, height: 26, borderColor: '#22c55e' } as const;
const CORNERS = [
  { top: 0, left: 0, borderTopWidth: 4, borderLeftWidth: 4, borderTopLeftRadius: 8 },
  { top: 0, right: 0, borderTopWidth: 4, borderRightWidth: 4, borderTopRightRadius: 8 },
  { bottom: 0, left: 0, borderBottomWidth: 4, borderLeftWidth: 4, borderBottomLeftRadius: 8 },
  { bottom: 0, right: 0, borderBottomWidth: 4, borderRightWidth: 4, borderBottomRightRadius: 8 },
];

/** Only helps with aiming: codes are read anywhere in the picture. */
export function Viewfinder() {
  return (
    <View
      style={{
        width: 250,
        height: 250,
        flexShrink: 1,
        alignItems: 'center',
        justifyContent: 'center',
        pointerEvents: 'none',
      }}
    >
      {CORNERS.map((corner, index) => (
        <View key={index} style={[MARK, corner]} />
      ))}
      <ScanLine size={56} color="rgba(255,255,255,0.3)" />
    </View>
  );
}
