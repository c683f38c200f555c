import { replaceEqualDeep } from '@tanstack/react-query';

import { isBusy, isRefused, UnconfirmedError } from '@/client/http/errors';
import { keepBeforeSending, keepWork, keepWorkNow, keptMap, ownName, personNow } from '@/client/session/keptWork';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ask } from '@/platform/question';
import { isObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';

interface Try {
  input: unknown;
  /** What was sent, where it also follows from what others have done until then. */
  made?: unknown;
  key: string;
  /** When it was first sent. */
  at: number;
  /** Somebody wants to look what became of it. */
  doubted?: boolean;
}

/** The tries without an answer, by person and by what they add. They outlive a lock and the app, like typed work. */
const unanswered = keptMap(
  'tries',
  (sent): sent is Try => isObject(sent) && typeof sent.key === 'string' && typeof sent.at === 'number',
);

/** An earlier version may have been recorded, so the person decided not to send this one. Nothing was sent. */
export class KeptBackError extends Error {
  override message = 'Not sent.';
}

/** There is no answer, and the form was closed meanwhile: sent from a new one, it would count twice. */
export class LeftTryError extends UnconfirmedError {
  override message = 'It may have been recorded all the same. Check before you enter it again.';
}

/**
 * Sends something that must never be recorded twice. If the answer gets lost, the same input is sent again under the
 * same key, and counts once. A changed input counts as something new: the person is asked first, because the earlier try
 * may have been recorded as well. Dates that follow from today follow from `at` instead, the time of the first try: past
 * midnight, it would otherwise be sent with another date. And what `make` has made of the input is sent again as it was.
 */
export async function sendTry<Input, Result, Made = undefined>(
  what: string,
  input: Input,
  run: (input: Input, key: string, isAgain: boolean, at: number, made: Made) => Promise<Result>,
  make?: (input: Input) => Made,
): Promise<Result> {
  const person = personNow();
  const place = ownName(what);
  const earlier = unanswered.get(place);
  const isAgain = earlier !== undefined && replaceEqualDeep(earlier.input, input) === earlier.input;
  if (earlier && !isAgain && !(await ask(EARLIER_TRY))) {
    earlier.doubted = true;
    throw new KeptBackError();
  }
  const sent = isAgain ? { ...earlier } : { input, made: make?.(input), key: newId(), at: Date.now() };
  unanswered.set(place, sent);
  keepWork(person);
  await keepBeforeSending();
  // The form may have been closed in the meantime, and opened again for the next record.
  const end = () => {
    if (unanswered.get(place) !== sent) return;
    unanswered.delete(place);
    keepWork(person);
    // Kept until the app has ended, it would be asked about at the next record. Written before the form has let go of what
    // it sent, it would be missing there, and the same would be recorded twice.
    setTimeout(() => void keepWorkNow());
  };
  try {
    const result = await run(input, sent.key, isAgain, sent.at, sent.made as Made);
    end();
    return result;
  } catch (error) {
    if (error instanceof KeptBackError || isRefused(error, isAgain)) end();
    const failure = isAgain && isBusy(error) ? new UnconfirmedError() : error;
    throw failure instanceof UnconfirmedError && unanswered.get(place) !== sent ? new LeftTryError() : failure;
  }
}

/** Asks before something is sent that was changed since. */
export const EARLIER_TRY = {
  title: 'The last try was not answered',
  message: 'It may have been recorded as it was before you changed it. Look first, or send this as well.',
  confirmLabel: 'Send this as well',
};

/** Whether the server may have recorded something that this device doesn't know of yet. */
export function isUnanswered(what: string): boolean {
  return unanswered.has(ownName(what));
}

/** The same, unless somebody rather looks than sends it again. */
export function isToRepeat(what: string): boolean {
  const sent = unanswered.get(ownName(what));
  return sent !== undefined && !sent.doubted;
}

/** For a form that is closed: whatever it adds next counts as new. */
export function giveUpTry(what: string): void {
  if (useTerminalAuth.getState().user && unanswered.delete(ownName(what))) keepWork();
}
