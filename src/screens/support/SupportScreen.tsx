import { OnlineScreen } from '@/shell/OnlineScreen';

import { Chat } from './Chat';

export function SupportScreen() {
  return (
    <OnlineScreen title="Quorvel Support">
      <Chat />
    </OnlineScreen>
  );
}
