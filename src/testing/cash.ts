import type { TenderInput } from '@/client/customers/payments';

/** How a customer pays in cash. */
export const CASH: Omit<TenderInput, 'amount'> = {
  paymentDate: '2026-03-02',
  paymentMethodId: 'pm_cash',
  referenceNo: '',
  cashTendered: null,
  notes: '',
  bankDetails: null,
  signature: null,
};
