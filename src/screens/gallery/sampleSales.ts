import type { Page } from '@/rules/wire';

export interface SampleSale {
  id: string;
  number: string;
  customer: string;
  product: string;
  status: 'paid' | 'partial' | 'overdue' | 'void';
  total: number;
}

const CUSTOMERS = [
  'Walk-in customer',
  'Aling Nena Sari-Sari Store',
  'Botika ng Barangay San Isidro Labrador, Poblacion Branch',
  'R. dela Cruz',
];
const PRODUCTS = ['Paracetamol 500 mg', 'Multivitamins with minerals, syrup, 120 ml', 'Rice, 25 kg', 'Soap'];
const STATUSES = ['paid', 'paid', 'partial', 'overdue', 'paid', 'void'] as const;
const DELAY_MS = 250;

const sales = Array.from({ length: 10_000 }, (_, index): SampleSale => {
  const number = `SI-${String(index + 1).padStart(6, '0')}`;
  return {
    id: number,
    number,
    customer: CUSTOMERS[index % CUSTOMERS.length] ?? '',
    product: PRODUCTS[index % PRODUCTS.length] ?? '',
    status: STATUSES[Math.floor(index / 3) % STATUSES.length] ?? 'paid',
    total: ((index * 7919) % 2_000_000) / 100 + (index % 97 === 0 ? 1_250_000 : 15),
  };
});

/** Answers like a server, after a moment. The search "fail" is refused. */
export async function findSampleSales(
  search: string,
  status: string,
  page: number,
  perPage: number,
): Promise<Page<SampleSale>> {
  await new Promise((done) => {
    setTimeout(done, DELAY_MS);
  });
  if (search === 'fail') throw new Error('The sales could not be read from the device.');
  const wanted = search.toLowerCase();
  const found = sales.filter(
    (sale) =>
      (status === '' || sale.status === status) && `${sale.number} ${sale.customer}`.toLowerCase().includes(wanted),
  );
  return {
    rows: found.slice((page - 1) * perPage, page * perPage),
    page,
    total: found.length,
    lastPage: Math.max(1, Math.ceil(found.length / perPage)),
  };
}
