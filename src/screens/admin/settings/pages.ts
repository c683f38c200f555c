import Printer from 'lucide-react-native/icons/printer';
import type { ComponentType } from 'react';

import type { PageMeta } from '@/kit/settings/PageMetaContext';

import type { PageSummaryProps } from './PageSummary';
import { PrinterTab } from './printer/PrinterTab';
import { PrinterSummary } from './printer/PrinterSummary';

export interface SettingsPageEntry extends Required<PageMeta> {
  /** The end of its path, and the key of its draft. */
  key: string;
  group: 'device';
  Body: ComponentType;
  Summary: ComponentType<PageSummaryProps>;
}

export const PAGES: readonly SettingsPageEntry[] = [
  {
    key: 'printer',
    label: 'Receipt printer',
    desc: 'The receipt printer for this till. Saved on this device only.',
    icon: Printer,
    tone: 'muted',
    group: 'device',
    Body: PrinterTab,
    Summary: PrinterSummary,
  },
];

export const GROUPS = [{ key: 'device', kicker: 'THIS DEVICE', note: 'This till only' }] as const;
