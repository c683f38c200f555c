import { useOffline } from '@/client/http/useOffline';
import type { DrawerAction, DrawerBadge, DrawerSection } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';

export interface RecordAction extends Omit<DrawerAction, 'loading'> {
  /** A question before the action. Its confirming button has the action's own label, unless it is given another. */
  question?: { title: string; message: string; confirmLabel?: string };
  /** Changes nothing, so it needs no connection. */
  readOnly?: boolean;
}

/** What the drawer shows of a record. */
export interface RecordDetail {
  title: string;
  badges: readonly DrawerBadge[];
  rows: DrawerSection['rows'];
  /** Each closes the drawer first. */
  actions: readonly RecordAction[];
}

interface RecordDrawerProps {
  /** Where the user is: "Administration · Units of Measure". */
  place: string;
  /** The drawer is open while this is set. */
  detail: RecordDetail | null;
  onClose: () => void;
}

/** A record of a list, and its actions. */
export function RecordDrawer({ place, detail, onClose }: RecordDrawerProps) {
  const { tablet } = useShellLayout();
  const offline = useOffline();
  const { confirm, confirmSheet } = useConfirm();

  const act = ({ question, label, variant, onPress }: RecordAction) => {
    onClose();
    const tone = variant === 'danger' ? 'danger' : 'primary';
    if (question) confirm({ confirmLabel: label, ...question, subtitle: place, tone, onConfirm: onPress });
    else onPress();
  };
  const model = detail && {
    title: detail.title,
    date: place,
    badges: detail.badges,
    items: [],
    totals: [],
    sections: [{ rows: detail.rows }],
    actions: detail.actions.map((action) => ({
      key: action.key,
      label: action.label,
      variant: action.variant,
      disabled: action.disabled === true || (offline && action.readOnly !== true),
      onPress: () => act(action),
    })),
  };

  return (
    <>
      <TransactionDetailDrawer model={model} tablet={tablet} onClose={onClose} />
      {confirmSheet}
    </>
  );
}
