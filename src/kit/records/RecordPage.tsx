import { useEffect, useRef, type PropsWithChildren, type ReactNode, type RefObject } from 'react';

import { useOffline } from '@/client/http/useOffline';
import { FormBar } from '@/kit/form/FormBar';
import type { FormIssue } from '@/kit/form/FormIssues';
import { FormPage, type FormPageProps, type FormScroller } from '@/kit/form/FormPage';
import type { FormControls } from '@/kit/form/useForm';

interface RecordPageProps extends PropsWithChildren {
  form: FormControls;
  saveLabel: string;
  /** Offers to add one record after the other. */
  addsMore?: boolean;
  /** Something that saving needs is still loading. */
  blocked?: boolean;
  /** Replaces the errors that the form finds by itself. */
  issues?: readonly FormIssue[];
  /** Shown while the server can't be reached. */
  reconnect?: string;
  /** Shown before the buttons in a wide window, above them otherwise. */
  summary?: ReactNode;
  /** Shown beside the fields, in a wide window only. */
  aside?: ReactNode;
  /** For a screen that scrolls its form itself. */
  scroller?: RefObject<FormScroller | null>;
  onScan?: FormPageProps['onScan'];
  onCancel: () => void;
}

/** The fields of a record on a page of their own, above the buttons that save them. */
export function RecordPage(props: RecordPageProps) {
  const { form, saveLabel, addsMore = false, blocked = false, summary, aside, onCancel } = props;
  const own = useRef<FormScroller>(null);
  const scroller = props.scroller ?? own;
  const { save, saveAndGoOn, busy, lastAdded } = form;
  const offline = useOffline();

  useEffect(() => {
    if (lastAdded) scroller.current?.startAnew();
  }, [lastAdded, scroller]);

  const another = { label: 'Save & add another', secondary: true, disabled: blocked || busy, onPress: saveAndGoOn };
  const bar = (
    <FormBar
      issues={props.issues ?? form.issues}
      reconnect={props.reconnect}
      summary={summary}
      onCancel={onCancel}
      actions={[...(addsMore ? [another] : []), { label: saveLabel, busy, disabled: blocked, onPress: save }]}
    />
  );
  return (
    <FormPage
      scroller={scroller}
      bar={bar}
      aside={aside}
      onEnd={blocked || offline ? undefined : save}
      onScan={props.onScan}
    >
      {props.children}
    </FormPage>
  );
}
