import Lock from 'lucide-react-native/icons/lock';

import { EmptyState } from './EmptyState';

/** In place of what the signed-in person may not see. Trying again wouldn't help. */
export function NotAllowed() {
  return (
    <EmptyState
      icon={Lock}
      title="Your role can’t open this page"
      subtitle="Ask the owner of the shop if you need it for your work."
    />
  );
}
