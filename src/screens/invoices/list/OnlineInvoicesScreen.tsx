import { useRouter } from 'expo-router';

import { useInvoiceList } from '@/client/orders/useInvoices';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { invoiceRow } from './invoiceRow';

/** What the shop has invoiced to its customers. Only a server has invoices. */
export function OnlineInvoicesScreen() {
  const router = useRouter();
  const list = useListState({ status: '' });
  const { filters, search, page } = list;
  const invoices = useInvoiceList({ ...filters, search, page });
  return (
    <OnlineScreen title="Invoices">
      <ListPage
        desc="Open, overdue and paid"
        list={list}
        query={invoices}
        search={{ placeholder: 'Search invoice no.' }}
        segments={{
          of: 'status',
          options: [
            { key: '', label: 'All' },
            { key: 'payable', label: 'Owing' },
            { key: 'overdue', label: 'Overdue' },
            { key: 'paid', label: 'Paid' },
          ],
        }}
        row={invoiceRow}
        cols={[2.2, 1.5, 0]}
        onOpen={({ id }) => router.push({ pathname: '/online/invoice/[id]', params: { id } })}
        count="invoice"
        empty={{ title: 'No invoices', subtitle: 'Invoices made from orders appear here.' }}
        noMatch={{ title: 'No invoices', subtitle: 'Nothing matches this filter.' }}
      />
    </OnlineScreen>
  );
}
