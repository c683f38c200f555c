import type { PropsWithChildren, ReactNode } from 'react';
import { ScrollView, View } from 'react-native';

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
  /** Takes the place of all that once the sale is recorded. */
  done?: { body: ReactNode; footer: ReactNode } | null;
}

/** The frame of a checkout. Where there is room, what is paid for stands beside how. */
export function CheckoutShell({ title, subtitle, onClose, summary, footer, done, children }: CheckoutShellProps) {
  const wide = useWideForm();
  const border = useThemeColor('color-border');
  return (
    <FullSheet
      visible
      title={title}
      subtitle={subtitle}
      closeLabel="Back to cart"
      onClose={onClose}
      footer={done ? done.footer : footer}
    >
      {done ? (
        <Scrolling key="done" centered>
          {done.body}
        </Scrolling>
      ) : (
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
      )}
    </FullSheet>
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
