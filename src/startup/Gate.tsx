import { useEffect, useState, type ReactNode } from 'react';

import { apiErrorMessage } from '@/client/http/errors';
import { CenteredPage } from '@/kit/CenteredPage';
import { ErrorState } from '@/kit/ErrorState';
import { LoadingState } from '@/kit/LoadingState';

import { readCode } from './readCode';
import { shopToRescue } from './rescue/shopToRescue';

/** Hardly anybody ever sees it. */
const readRescue = () => readCode(() => import('./rescue/RescuePage'));

interface GateProps<T> {
  /** A result that is already there needs no waiting. */
  open: () => T | Promise<T>;
  /** What is read while it opens. */
  waiting: string;
  /** The title over the message of a failure. */
  failed?: string;
  children: (opened: T) => ReactNode;
}

/** Renders nothing below it before `open` has succeeded. */
export function Gate<T>({ open, waiting, failed, children }: GateProps<T>) {
  const [opening, setOpening] = useState(open);
  const [outcome, setOutcome] = useState<{ opened: T } | { failure: unknown } | null>(() =>
    opening instanceof Promise ? null : { opened: opening },
  );

  useEffect(() => {
    if (!(opening instanceof Promise)) return undefined;
    let current = true;
    const settle = (result: typeof outcome) => current && setOutcome(result);
    opening.then(
      (opened) => settle({ opened }),
      (failure: unknown) => settle({ failure }),
    );
    return () => {
      current = false;
    };
  }, [opening]);

  if (outcome && 'opened' in outcome) return children(outcome.opened);

  const retry = () => {
    setOutcome(null);
    setOpening(open());
  };
  const shop = outcome && shopToRescue(outcome.failure);
  if (shop) {
    const rescue = { shop, title: failed, message: apiErrorMessage(outcome.failure), onRetry: retry };
    return (
      <Gate open={readRescue} waiting="" failed="Part of the app did not load">
        {({ RescuePage }) => <RescuePage {...rescue} />}
      </Gate>
    );
  }
  return (
    <CenteredPage>
      {outcome ? (
        <ErrorState title={failed} message={apiErrorMessage(outcome.failure)} onRetry={retry} />
      ) : (
        <LoadingState label={waiting} />
      )}
    </CenteredPage>
  );
}
