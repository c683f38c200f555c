import Lock from 'lucide-react-native/icons/lock';

import { EmptyState } from './EmptyState';

/** In place of what the signed-in person may not see. Trying again wouldn't help. */
export function NotAllowed({ title = 'Your role can’t open this page' }) {
  return <EmptyState icon={Lock} title={title} subtitle="Ask the owner of the shop if you need it for your work." />;
}
