import { View, type DimensionValue } from 'react-native';

import type { InvoiceDetail } from '@/client/orders/invoices';
import { ActionButton } from '@/kit/controls/ActionButton';
import { RailCard } from '@/kit/detail/RailCard';
import { TimelineEvent } from '@/kit/detail/TimelineEvent';
import { TotalsCard } from '@/kit/detail/TotalsCard';
import { Figure } from '@/kit/Figure';
import { fmt, peso } from '@/rules/fmt';
import { CustomerCard } from '@/screens/orders/detail/CustomerCard';

import { invoiceTotals } from './invoiceView';
import type { InvoiceWork } from './useInvoiceWork';

interface InvoiceRailProps {
  invoice: InvoiceDetail;
  work: InvoiceWork;
  width: DimensionValue;
}

export function InvoiceRail({ invoice, work, width }: InvoiceRailProps) {
  const { customerId, customerName, customerPhone, orderNo, total, amountPaid, amountDue } = invoice;
  const { gates, viewOrder } = work;
  return (
    <View style={{ gap: 12, width }}>
      {customerName !== null && (
        <CustomerCard
          customer={{ id: customerId ?? '', name: customerName, meta: customerPhone ?? '', preferredLevel: null }}
          canView={gates.canViewCustomer}
        />
      )}
      <TotalsCard parts={invoiceTotals(invoice)} total={total} paid={amountPaid} due={amountDue} />
      <RailCard title="Timeline">
        <Timeline invoice={invoice} />
      </RailCard>
      {gates.canViewOrder && (
        <RailCard title="Order">
          <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', padding: 14 }}>
            <Figure size={13.5} weight="semibold">
              {orderNo ?? 'Order'}
            </Figure>
            <ActionButton label="View order" onPress={viewOrder} />
          </View>
        </RailCard>
      )}
    </View>
  );
}

function Timeline({ invoice }: { invoice: InvoiceDetail }) {
  const { status, createdAt, createdBy, issueDate, payments, amountPaid, total } = invoice;
  const voided = status === 'void';
  const paid = status === 'paid';
  const settled = fmt.dateShort(payments.at(-1)?.date ?? null) || 'Settled';
  return (
    <View style={{ gap: 14, padding: 14 }}>
      <TimelineEvent
        title="Created"
        text={[fmt.dateShort(createdAt), createdBy].filter(Boolean).join(' · ') || '—'}
        dot="color-brand"
      />
      <TimelineEvent
        title="Issued"
        text={fmt.dateShort(issueDate) || '—'}
        dot={issueDate === null ? undefined : 'color-brand'}
      />
      {voided ? (
        <TimelineEvent title="Voided" text="Reversed" dot="color-danger" />
      ) : (
        <TimelineEvent
          title="Paid"
          text={paid ? settled : `${peso(amountPaid)} of ${peso(total)}`}
          dot={paid ? 'color-success' : undefined}
        />
      )}
    </View>
  );
}
