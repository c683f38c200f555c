import type { CustomerAccount } from '@/client/customers/customers';
import { useCustomerDistribution } from '@/client/customers/useCustomers';
import { ListCard } from '@/kit/listing/ListCard';
import { useListState } from '@/kit/listing/useListState';
import { counted } from '@/rules/fmt';
import { distributionRow } from '@/screens/inventory/distribution/distributionRow';
import { useOpenLot } from '@/screens/inventory/distribution/useOpenLot';

import { TabHead } from './TabHead';

/** The lots that the customer was sold. */
export function DistributionTab({ customer: { id } }: { customer: CustomerAccount }) {
  const list = useListState();
  const records = useCustomerDistribution(id, list.page);
  return (
    <ListCard
      head={
        records.data && <TabHead figures={[{ label: 'Distribution', value: counted(records.data.total, 'record') }]} />
      }
      list={list}
      query={records}
      row={(record) => distributionRow(record, false)}
      {...useOpenLot()}
      count="record"
      empty={{ title: 'No distribution records', subtitle: 'No distribution records for this customer yet.' }}
    />
  );
}
