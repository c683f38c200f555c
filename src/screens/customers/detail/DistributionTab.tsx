import type { CustomerAccount } from '@/client/customers/customers';
import { useCustomerDistribution } from '@/client/customers/useCustomers';
import { ListCard } from '@/kit/listing/ListCard';
import { useListState } from '@/kit/listing/useListState';
import { distributionRow } from '@/screens/inventory/distribution/distributionRow';
import { useOpenLot } from '@/screens/inventory/distribution/useOpenLot';

/** The lots that the customer was sold. */
export function DistributionTab({ customer: { id } }: { customer: CustomerAccount }) {
  const list = useListState();
  return (
    <ListCard
      list={list}
      query={useCustomerDistribution(id, list.page)}
      row={(record) => distributionRow(record, false)}
      {...useOpenLot()}
      count="record"
      empty={{ title: 'No distribution records', subtitle: 'No distribution records for this customer yet.' }}
    />
  );
}
