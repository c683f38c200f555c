import { apiErrorMessage, apiErrorStatus } from '@/client/http/errors';
import { ErrorState } from '@/kit/ErrorState';
import { Text } from '@/kit/Text';
import { docNoun } from '@/rules/activeMode';

interface NoDocumentsProps {
  /** Reads what the customer owes for. */
  open: { data: unknown; error: unknown; refetch: () => unknown };
}

/** In place of the documents. Who may not see them is told of none, and may still take a payment across the balance. */
export function NoDocuments({ open: { data, error, refetch } }: NoDocumentsProps) {
  if (!data && error && apiErrorStatus(error) !== 403) {
    return <ErrorState message={apiErrorMessage(error)} onRetry={() => void refetch()} />;
  }
  return (
    <Text size={13} color="color-text-muted">
      {data || error ? `No open ${docNoun()}s for this customer.` : `Loading ${docNoun()}s…`}
    </Text>
  );
}
