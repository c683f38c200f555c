import type { UseMutationResult } from '@tanstack/react-query';
import { useContext, useState } from 'react';

import { KeptBackError } from '@/client/cache/sendTry';
import { apiErrorMessage, failureTitle } from '@/client/http/errors';
import { notify } from '@/platform/notices';

import { forgetSaved, isDirty, settleDrafts, useUnsaved } from './drafts';
import { PlaceContext } from './leave';
import { readRefusals, standing } from './refusals';
import { useDraft } from './useDraft';
import { useFormSender, type Sender } from './useFormSender';

/** What is wrong, by field. An empty text marks the field without words. */
type Errors<Draft> = { readonly [Field in keyof Draft]?: string };

interface FormOptions<Draft, Saved> {
  /** The values of the untouched form. */
  start: Draft;
  /** Distinguishes the forms of one page. */
  name?: string;
  /** For a page that saves typed work by itself and may be left without a question: the key of its draft. */
  keptAs?: string;
  /** Nothing of it is kept while the device is locked. */
  secret?: boolean;
  /** What keeps the draft from being saved. */
  errors?: (draft: Draft) => Errors<Draft>;
  /** What to say about it above the buttons, where the first error isn't enough. */
  problem?: (draft: Draft) => string | null;
  /** Sends the draft, with the values that it was `opened` with. */
  write: Pick<UseMutationResult<Saved, Error, Draft>, 'isPending'> & Sender<Draft, Saved>;
  /** For a write that shows no notices itself: the title of a failure that doesn't belong to a field. */
  failure?: string;
  /** Closes the form. */
  onSaved?: (saved: Saved) => void;
  /** The values after a save that keeps the form open. */
  next?: (saved: Draft) => Draft;
}

/**
 * The state of a form: what was typed, what is wrong with it, and how to save it. It asks before typed work is lost,
 * and keeps it over a lock for the same person.
 */
export function useForm<Draft extends object, Saved>(options: FormOptions<Draft, Saved>) {
  const { start, name = '', keptAs, secret, errors: errorsOf, problem: problemOf } = options;
  const { write, failure, onSaved, next } = options;
  const place = useContext(PlaceContext);
  const key = keptAs ?? [place, name].filter(Boolean).join(' ');
  const [another, setAnother] = useState<Draft | null>(null);
  const { value: draft, opened, set, dirty, discard } = useDraft(key, another ?? start, { secret });
  const [tried, setTried] = useState(false);
  const [refused, setRefused] = useState<ReturnType<typeof readRefusals>>([]);
  const [typedOn, setTypedOn] = useState(false);
  const [lastAdded, setLastAdded] = useState<Draft | null>(null);
  const [left, setLeft] = useState(false);
  const { send, free, waiting } = useFormSender(key, write);

  const errors: Errors<Draft> = errorsOf?.(draft) ?? {};
  const found = Object.values<string | undefined>(errors).filter((text) => text !== undefined);
  const blocked = found.length > 0;
  const problem = problemOf ? problemOf(draft) : found[0];
  const refusals = standing(refused, draft);
  // A text field shows its own error.
  const others = refusals.filter(({ value }) => typeof value !== 'string');
  const issues = [tried && problem, ...others.map(({ text }) => text)].filter((text) => typeof text === 'string');

  const ready = () => {
    setTried(blocked);
    return !blocked;
  };
  const submit = (onSuccess: (saved: Saved) => void) => {
    if (!ready()) return;
    setRefused([]);
    const onError = (error: Error) => {
      if (error instanceof KeptBackError) return;
      const against = readRefusals(error, draft);
      setRefused(against);
      setTypedOn(isDirty(useUnsaved.getState()[key]?.draft, draft));
      if (failure !== undefined && against.length === 0)
        notify('error', failureTitle(error, failure), apiErrorMessage(error));
    };
    send({ ...draft, opened }, draft, { onSuccess, onError });
  };
  const goOn = () => {
    free();
    setTried(false);
    // The saved record may spell things differently from what was typed.
    if (keptAs !== undefined) forgetSaved(keptAs, draft);
    if (!next) return;
    setLastAdded(draft);
    setAnother(next(draft));
    discard();
  };
  const leave = (saved: Saved) => {
    setLeft(true);
    settleDrafts(key);
    onSaved?.(saved);
  };

  return {
    draft,
    set,
    dirty,
    discard: () => {
      discard();
      setTried(false);
    },
    /** Somebody has tried to save: what is missing shows from now on. */
    tried,
    busy: write.isPending || waiting || left,
    /** It can't be saved as it is. */
    blocked,
    /** How many fields show an error. */
    wrong: tried ? found.length : 0,
    /** Whether it can be saved. If not, it shows why from now on. */
    ready,
    save: () => submit(onSaved ? leave : goOn),
    saveAndGoOn: () => submit(goOn),
    lastAdded,
    /** The first field that the backend has just refused, unless somebody already types elsewhere. */
    refused: typedOn ? undefined : refused[0],
    /** What is wrong with a field: after a try to save, or already while typing. */
    errorOf: (field: keyof Draft, atOnce = false): string | undefined =>
      (tried || atOnce ? errors[field] : undefined) ?? refusals.find((refusal) => refusal.field === field)?.text,
    /** What keeps the form from being saved, for the bar. */
    issues: issues.map((text) => ({ text, danger: true })),
  };
}

export type Form<Draft extends object, Saved> = ReturnType<typeof useForm<Draft, Saved>>;

/** A form, whatever its values. */
export type FormControls = Pick<
  Form<object, unknown>,
  'save' | 'saveAndGoOn' | 'busy' | 'blocked' | 'issues' | 'lastAdded'
>;
