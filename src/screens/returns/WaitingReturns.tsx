import type { ReturnEntry } from '@/client/orders/returnHistory';
import { Note } from '@/kit/display/Note';

/** Says that returns are waiting for a decision. */
export function WaitingReturns({ returns, onReview }: { returns: readonly ReturnEntry[]; onReview: () => void }) {
  const waiting = returns.filter(({ approval }) => approval === 'pending');
  const [first] = waiting;
  return (
    first && (
      <Note
        text={`${waiting.length === 1 ? `${first.no} is` : `${waiting.length} returns are`} waiting for approval. Stock is restored once someone with return rights approves it.`}
        action={{ label: 'Review return', onPress: onReview }}
      />
    )
  );
}
