import { useRouter } from 'expo-router';
import Headset from 'lucide-react-native/icons/headset';
import { View } from 'react-native';

import { useSupportChat } from '@/client/support/useSupportChat';
import { useThemeColor } from '@/kit/theme/tokens';

import { HeaderButton } from './HeaderButton';

/** Opens the support chat, and shows when support has answered. */
export function SupportButton({ size = 40 }: { size?: number }) {
  const router = useRouter();
  const red = useThemeColor('color-danger');
  const unread = useSupportChat().data?.unread ?? 0;
  return (
    <HeaderButton
      icon={Headset}
      size={size}
      label={unread > 0 ? `Chat with support, ${unread} unread` : 'Chat with support'}
      onPress={() => router.push('/online/support')}
    >
      {unread > 0 && (
        <View
          style={{
            position: 'absolute',
            top: size / 2 - 13,
            left: size / 2 + 6,
            width: 7,
            height: 7,
            borderRadius: 4,
            backgroundColor: red,
          }}
        />
      )}
    </HeaderButton>
  );
}
