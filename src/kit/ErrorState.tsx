import { apiErrorMessage, apiErrorStatus, isNetworkError } from '@/client/http/errors';
import { useOffline } from '@/client/http/useOffline';

import { AlertText } from './AlertText';
import { NotAllowed } from './NotAllowed';
import { StatusArea } from './StatusArea';
import { Tappable } from './Tappable';
import { Text } from './Text';

interface ErrorStateProps {
  title?: string;
  /** Why something couldn't be read. */
  error?: unknown;
  /** Replaces the words of the error. */
  message?: string | null;
  onRetry?: () => void;
  /** The label of the button that tries again. */
  retry?: string;
}

export function ErrorState({ title, error, message, onRetry, retry = 'Tap to retry' }: ErrorStateProps) {
  const offline = useOffline();
  const unread = offline && isNetworkError(error);
  if (apiErrorStatus(error) === 403) return <NotAllowed title="Your role can’t see this" />;
  return (
    <StatusArea>
      <AlertText size={16} weight="semibold" style={{ textAlign: 'center' }}>
        {`${title ?? (unread ? 'Not loaded yet' : 'Something went wrong')}\n`}
        <Text color="color-text-muted">{message ?? reasonOf(error, unread)}</Text>
      </AlertText>
      {onRetry && (
        <Tappable onPress={onRetry} hitSlop={12}>
          <Text weight="bold" color="color-brand">
            {retry}
          </Text>
        </Tappable>
      )}
    </StatusArea>
  );
}

function reasonOf(error: unknown, unread: boolean): string {
  if (!error) return 'Please try again.';
  return unread ? 'Nothing cached yet — reconnect to load.' : apiErrorMessage(error);
}
