import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { View } from 'react-native';

interface FoldArrowProps {
  open: boolean;
  size: number;
  color: string;
}

/** Points down while something can be unfolded, and up once it is. */
export function FoldArrow({ open, size, color }: FoldArrowProps) {
  return (
    <View style={{ transform: [{ rotate: open ? '180deg' : '0deg' }] }}>
      <ChevronDown size={size} color={color} />
    </View>
  );
}
