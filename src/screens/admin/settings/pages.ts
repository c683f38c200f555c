import Download from 'lucide-react-native/icons/download';
import Printer from 'lucide-react-native/icons/printer';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { ComponentType } from 'react';

import type { PageMeta } from '@/kit/settings/PageMetaContext';
import { isLocalBackend } from '@/rules/activeMode';

import { BackupTab } from './backup/BackupTab';
import { EraseTab } from './backup/EraseTab';
import type { PageSummaryProps } from './PageSummary';
import { PrinterTab } from './printer/PrinterTab';
import { PrinterSummary } from './printer/PrinterSummary';

export interface SettingsPageEntry extends Required<PageMeta> {
  /** The end of its path, and the key of its draft. */
  key: string;
  group: 'device';
  /** For data that lives on this device alone. */
  localOnly?: boolean;
  Body: ComponentType;
  Summary: ComponentType<PageSummaryProps>;
}

const PAGES: readonly SettingsPageEntry[] = [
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
  {
    key: 'backup',
    label: 'Backup & restore',
    desc: 'Your data lives only on this device. Export it, or restore from a backup file.',
    icon: Download,
    tone: 'info',
    group: 'device',
    localOnly: true,
    Body: BackupTab,
    Summary: ({ children }) => children({ text: 'Export or restore your data' }),
  },
  {
    key: 'erase',
    label: 'Erase device',
    desc: 'Wipe this device and start over, or switch to Online mode.',
    icon: Trash2,
    tone: 'danger',
    group: 'device',
    localOnly: true,
    Body: EraseTab,
    Summary: ({ children }) => children({ text: 'Start over or switch mode' }),
  },
];

export function visiblePages(): SettingsPageEntry[] {
  return PAGES.filter(({ localOnly = false }) => !localOnly || isLocalBackend());
}

export const GROUPS = [{ key: 'device', kicker: 'THIS DEVICE', note: 'This till only' }] as const;
