import { useEffect, useState } from 'react';

import type { DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { TextField } from '@/kit/fields/TextField';
import { useShellLayout } from '@/kit/shellLayout';

const LOADING: DrawerModel = { title: 'Transaction Details', badges: [], loading: true, items: [], totals: [] };

const MISSING: DrawerModel = { ...LOADING, loading: false, error: new Error('This sale is no longer on the device.') };

function sampleSale(id: string, onClose: () => void): DrawerModel {
  return {
    title: 'Transaction Details',
    ref: id,
    date: '12/23/2026 4:07 PM',
    createdBy: 'Created by Maria Santos',
    badges: [
      { label: 'Partial', tone: 'amber' },
      { label: 'Overdue', tone: 'red' },
      { label: 'Delivery', tone: 'blue' },
    ],
    customer: 'Botika ng Barangay San Isidro Labrador',
    branch: 'Poblacion Branch',
    items: [
      {
        key: 'a',
        name: 'Multivitamins with minerals, syrup, orange flavour, for children of two years and older, 120 ml',
        batch: 'Lot A-1024 · expires 05/31/2027',
        qtyPrice: '12 bottles × ₱1,185.50',
        total: '₱14,226.00',
        sub: '−₱711.30',
        onPress: onClose,
      },
      { key: 'b', name: 'Soap', qtyPrice: '2 × ₱24.00', total: '₱48.00' },
    ],
    totals: [
      { k: 'Subtotal', v: '₱14,274.00' },
      { k: 'Less: senior citizen discount on VAT-exempt sales', v: '−₱2,711,300.00', tone: 'ok' },
      { k: 'VAT included', v: '₱1,453.15', small: true },
      { k: 'Total', v: '₱13,562.70', big: true, divider: true },
      { k: 'Balance due', v: '₱3,562.70', tone: 'danger' },
    ],
    sections: [
      {
        title: 'PAYMENT',
        rows: [
          { k: 'Method', v: 'Cash' },
          { k: 'Reference', v: '0917-555-0100-8842', mono: true },
          { k: 'Remarks', v: '' },
        ],
      },
    ],
    note: { text: 'A return of this sale waits for approval.', tone: 'amber' },
    actions: [
      { key: 'print', label: 'Print', variant: 'outline', onPress: onClose },
      { key: 'void', label: 'Void', variant: 'danger', onPress: onClose },
      { key: 'pay', label: 'Take payment', variant: 'primary', onPress: onClose },
    ],
  };
}

/** A record that takes a moment to load. Every seventh is missing. */
export function SampleSaleDrawer({ id, onClose }: { id: string | null; onClose: () => void }) {
  const { tablet } = useShellLayout();
  const [loaded, setLoaded] = useState<string | null>(null);
  const [reason, setReason] = useState('');
  useEffect(() => {
    const reply = setTimeout(() => setLoaded(id), 250);
    return () => clearTimeout(reply);
  }, [id]);

  const record = (number: string) => (number.endsWith('7') ? MISSING : sampleSale(number, onClose));
  const model = id !== null && loaded === id ? record(id) : LOADING;
  return (
    <TransactionDetailDrawer model={id === null ? null : model} tablet={tablet} onClose={onClose}>
      <TextField label="Reason for a return" value={reason} onChangeText={setReason} />
    </TransactionDetailDrawer>
  );
}
