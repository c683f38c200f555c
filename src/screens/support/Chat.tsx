import { FlashList } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import Headset from 'lucide-react-native/icons/headset';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { NoInternetError } from '@/client/support/supportChat';
import { useMarkSupportChatRead, useSupportChat } from '@/client/support/useSupportChat';
import { AboveKeyboard } from '@/kit/AboveKeyboard';
import { Button } from '@/kit/controls/Button';
import { EmptyState } from '@/kit/EmptyState';
import { ErrorState } from '@/kit/ErrorState';
import { LoadingState } from '@/kit/LoadingState';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';

import { Bubble } from './Bubble';
import { Composer } from './Composer';
import { PictureViewer } from './PictureViewer';

/** Opens at its end, and follows new messages unless somebody has scrolled up to read. */
const AT_THE_END = { startRenderingFromBottom: true, autoscrollToBottomThreshold: 0.2 };

/** The messages between the shop and support, and a field to write more. */
export function Chat() {
  const { data: thread } = useSupportChat(useIsFocused());
  const [picture, setPicture] = useState<string | null>(null);
  useReading();
  return (
    <AboveKeyboard style={{ flex: 1 }}>
      <View style={{ flex: 1 }}>
        {thread && thread.messages.length > 0 ? (
          <FlashList
            data={thread.messages}
            keyExtractor={({ id }) => id}
            renderItem={({ item }) => <Bubble message={item} onOpenPicture={setPicture} />}
            maintainVisibleContentPosition={AT_THE_END}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={{ padding: SPACE.lg, paddingBottom: SPACE.sm }}
          />
        ) : (
          <NoMessages />
        )}
      </View>
      {thread?.status === 'closed' && (
        <Text size={12} color="color-text-muted" style={{ padding: SPACE.sm, textAlign: 'center' }}>
          This conversation was marked resolved. Send a message to reopen it.
        </Text>
      )}
      <Composer />
      <PictureViewer address={picture} onClose={() => setPicture(null)} />
    </AboveKeyboard>
  );
}

/** Everything that shows on the screen counts as read. */
function useReading(): void {
  const focused = useIsFocused();
  const unread = useSupportChat(focused).data?.unread ?? 0;
  const { mutate: markRead } = useMarkSupportChatRead();
  useEffect(() => {
    if (focused && unread > 0) markRead();
  }, [focused, unread, markRead]);
}

function NoMessages() {
  const { data: thread, error, refetch } = useSupportChat(useIsFocused());
  // It stays in sight while the chat is asked for again, which also happens by itself.
  const [failure, setFailure] = useState(error);
  if (error && error !== failure) setFailure(error);
  const [retrying, setRetrying] = useState(false);
  const retry = () => {
    setRetrying(true);
    void refetch().finally(() => setRetrying(false));
  };
  if (thread) {
    return (
      <EmptyState
        icon={Headset}
        title="Chat with Quorvel Support"
        subtitle="Ask a question or report a problem. Add a screenshot if it helps. We usually reply within business hours."
      />
    );
  }
  if (failure instanceof NoInternetError) {
    return (
      <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center', gap: SPACE.lg, padding: SPACE.xl }}>
        <EmptyState icon={WifiOff} title={failure.message} />
        <Button label="Retry" variant="outline" loading={retrying} onPress={retry} />
      </View>
    );
  }
  return failure && !retrying ? <ErrorState error={failure} onRetry={retry} /> : <LoadingState label="Loading chat…" />;
}
