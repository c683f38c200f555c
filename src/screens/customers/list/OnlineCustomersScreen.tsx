import { useRouter } from 'expo-router';
import Users from 'lucide-react-native/icons/users';
import { useState } from 'react';

import type { CustomerSummary } from '@/client/customers/customers';
import { useCustomerList } from '@/client/customers/useCustomers';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { isLocalBackend } from '@/rules/activeMode';
import { peso } from '@/rules/fmt';
import { CustomerFormSheet } from '@/screens/customers/form/CustomerFormSheet';
import { OnlineScreen } from '@/shell/OnlineScreen';

/** Who buys on account, and what they owe. */
export function OnlineCustomersScreen() {
  const router = useRouter();
  const list = useListState();
  const customers = useCustomerList(list.search, list.page);
  const [adding, setAdding] = useState(false);
  const open = (id: string) => router.push({ pathname: '/online/customer/[id]', params: { id } });

  return (
    <OnlineScreen title="Customers">
      <ListPage
        desc="Accounts, credit terms and balances"
        add={{ label: 'New customer', needs: 'customers.create', onPress: () => setAdding(true) }}
        list={list}
        query={customers}
        search={{ placeholder: 'Search name, phone or number' }}
        row={customerRow}
        cols={[2.4, 1.3, isLocalBackend() ? 0 : 0.7]}
        onOpen={({ id }) => open(id)}
        count="customer"
        empty={{
          title: 'No customers',
          subtitle: `Customers you add ${isLocalBackend() ? '' : 'on the web or desktop '}show up here.`,
        }}
        noMatch={{ title: 'No customers', subtitle: 'Nothing matches that search.' }}
      />
      <CustomerFormSheet visible={adding} onClose={() => setAdding(false)} onCreated={open} />
    </OnlineScreen>
  );
}

function customerRow(customer: CustomerSummary) {
  const { name, customerNo, phone, balance, daysPastDue, isBlocked, creditHold } = customer;
  return {
    icon: Users,
    tone: 'info',
    title: name,
    meta: [customerNo, phone].filter(Boolean).join(' · ') || 'No details',
    extra: daysPastDue ? `${daysPastDue}d overdue` : '',
    extraTone: 'danger',
    value: balance > 0 ? peso(balance) : 'Clear',
    valueTone: balance > 0 ? 'warning' : 'muted',
    pill: isBlocked ? 'Blocked' : creditHold ? 'On hold' : '',
    pillTone: isBlocked ? 'danger' : 'warning',
  } as const;
}
