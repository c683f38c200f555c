import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { InvoiceDetail } from '@/client/orders/invoices';
import { DocumentHead } from '@/kit/detail/DocumentHead';
import { StackBar } from '@/kit/detail/StackBar';
import { FittingFigure } from '@/kit/FittingFigure';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { fmt, peso } from '@/rules/fmt';
import { useGoBack } from '@/shell/back/useGoBack';

import { invoiceBadges, invoiceBalance } from './invoiceView';

interface InvoiceHeadProps {
  invoice: InvoiceDetail;
  today: string;
  actions: ReactNode;
}

/** The invoice's number and status, and how much is still due. */
export function InvoiceHead({ invoice, today, actions }: InvoiceHeadProps) {
  const goBack = useGoBack('/online/invoices');
  const { invoiceNo, issueDate, createdBy, orderNo } = invoice;
  const about = [
    `Issued ${fmt.dateShort(issueDate) || '—'}`,
    createdBy && `by ${createdBy}`,
    orderNo && `Order ${orderNo}`,
  ];
  return (
    <DocumentHead
      no={invoiceNo ?? 'Invoice'}
      badges={invoiceBadges(invoice, today)}
      about={about.filter(Boolean).join(' · ')}
      backTo="Invoices"
      onBack={goBack}
      actions={actions}
    >
      <Balance invoice={invoice} today={today} />
    </DocumentHead>
  );
}

function Balance({ invoice, today }: Pick<InvoiceHeadProps, 'invoice' | 'today'>) {
  const { label, amount, tone, dueText, paidShare } = invoiceBalance(invoice, today);
  const paid = useThemeColor('color-success');
  return (
    <View style={{ gap: 6 }}>
      <View accessible style={{ gap: 2 }}>
        <Text size={11.5} color="color-text-muted">
          {label}
        </Text>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', columnGap: 12 }}>
          <FittingFigure size={26} weight="bold" color={tone} style={{ flexGrow: 1 }}>
            {peso(amount)}
          </FittingFigure>
          <Text size={12.5} weight="semibold" color={tone ?? 'color-text-muted'}>
            {dueText}
          </Text>
        </View>
      </View>
      <StackBar
        label="Paid"
        parts={[
          { v: paidShare, c: paid },
          { v: 1 - paidShare, c: 'transparent' },
        ]}
      />
      <Text size={11.5} color="color-text-muted">
        {`${peso(invoice.amountPaid)} paid of ${peso(invoice.total)}`}
      </Text>
    </View>
  );
}
