import type { PrinterProfile } from '@/client/settings/printerProfile';
import { usePrinterProfile } from '@/client/settings/usePrinterProfile';
import type { PageSummary, PageSummaryProps } from '@/screens/admin/settings/PageSummary';

export function PrinterSummary({ children }: PageSummaryProps) {
  const { data } = usePrinterProfile();
  return children(data === undefined ? { text: '' } : summaryOf(data));
}

function summaryOf(profile: PrinterProfile | null): PageSummary {
  if (!profile) return { text: 'No printer set up yet', badge: { label: 'Not set up', tone: 'warning' } };
  const { format, transport, host, btName, btAddress, paperWidth } = profile;
  if (format === 'a4') return { text: 'Full page (A4) · system print dialog' };
  const link =
    transport === 'tcp'
      ? `Network · ${host || 'no IP set'}`
      : `Bluetooth · ${btName || btAddress || 'no printer picked'}`;
  return { text: `${link} · ${paperWidth.replace('mm', ' mm')}` };
}
