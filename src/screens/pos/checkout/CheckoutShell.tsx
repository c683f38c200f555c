import { Activity, type PropsWithChildren, type ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useStore, type StoreApi } from 'zustand';

import { useWideForm } from '@/kit/form/useWideForm';
import { FullSheet } from '@/kit/sheets/FullSheet';
import { useThemeColor } from '@/kit/theme/tokens';

interface CheckoutShellProps extends PropsWithChildren {
  title: string;
  subtitle: string;
  onClose: () => void;
  /** What is being paid for. */
  summary?: ReactNode;
  footer?: ReactNode;
  /** Null until the sale is recorded. */
  recorded: StoreApi<unknown>;
  /** Takes the place of all that then. */
  done: { body: ReactNode; footer: ReactNode };
}

/** The frame of a checkout. Where there is room, what is paid for stands beside how. */
export function CheckoutShell({
  title,
  subtitle,
  onClose,
  summary,
  footer,
  recorded,
  done,
  children,
}: CheckoutShellProps) {
  const wide = useWideForm();
  const border = useThemeColor('color-border');
  return (
    <FullSheet
      visible
      title={title}
      subtitle={subtitle}
      closeLabel="Back to cart"
      onClose={onClose}
      footer={footer && <Turning recorded={recorded} before={footer} after={done.footer} />}
    >
      <Turning
        recorded={recorded}
        before={
          <View style={{ flex: 1, flexDirection: 'row' }}>
            {wide && (
              <View style={{ width: 380, borderRightWidth: 1, borderRightColor: border }}>
                <Scrolling>{summary}</Scrolling>
              </View>
            )}
            <Scrolling>
              {!wide && summary}
              {children}
            </Scrolling>
          </View>
        }
        after={<Scrolling centered>{done.body}</Scrolling>}
      />
    </FullSheet>
  );
}

interface TurningProps {
  recorded: StoreApi<unknown>;
  before: ReactNode;
  after: ReactNode;
}

/** Both sides are drawn while the cashier takes the money, so that a recorded sale shows without a wait. */
function Turning({ recorded, before, after }: TurningProps) {
  const done = useStore(recorded, (sale) => sale !== null);
  return (
    <>
      <Activity mode={done ? 'hidden' : 'visible'}>{before}</Activity>
      <Activity mode={done ? 'visible' : 'hidden'}>{after}</Activity>
    </>
  );
}

function Scrolling({ centered = false, children }: PropsWithChildren<{ centered?: boolean }>) {
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      style={{ flex: 1 }}
      contentContainerStyle={{ flexGrow: 1, alignItems: 'center', justifyContent: centered ? 'center' : undefined }}
    >
      <View style={{ width: '100%', maxWidth: 600, gap: 18, padding: 14 }}>{children}</View>
    </ScrollView>
  );
}
