import Building from 'lucide-react-native/icons/building-2';
import Download from 'lucide-react-native/icons/download';
import FileText from 'lucide-react-native/icons/file-text';
import Info from 'lucide-react-native/icons/info';
import Palette from 'lucide-react-native/icons/palette';
import Printer from 'lucide-react-native/icons/printer';
import Sliders from 'lucide-react-native/icons/sliders-horizontal';
import Star from 'lucide-react-native/icons/star';
import Sun from 'lucide-react-native/icons/sun';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { ComponentType } from 'react';

import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { PageMeta } from '@/kit/settings/PageMetaContext';

import { AboutTab } from './appearance/AboutTab';
import { AppearanceTab } from './appearance/AppearanceTab';
import { BackupTab } from './backup/BackupTab';
import { EraseTab } from './backup/EraseTab';
import { BrandingTab } from './branding/BrandingTab';
import { CompanyTab } from './company/CompanyTab';
import { isVisible, type PageRule } from './isVisible';
import { LoyaltyTab } from './loyalty/LoyaltyTab';
import type { PageSummaryProps } from './PageSummary';
import { PreferencesTab } from './preferences/PreferencesTab';
import { PrinterSummary } from './printer/PrinterSummary';
import { PrinterTab } from './printer/PrinterTab';
import { PrintoutTab } from './printouts/PrintoutTab';
import {
  AboutSummary,
  AppearanceSummary,
  BrandingSummary,
  CompanySummary,
  LoyaltySummary,
  PreferencesSummary,
  PrintoutSummary,
} from './summaries';

export interface SettingsPageEntry extends Required<PageMeta>, PageRule {
  /** The last part of its path, and the key of its draft. */
  key: string;
  Body: ComponentType;
  Summary: ComponentType<PageSummaryProps>;
}

const PAGES: readonly SettingsPageEntry[] = [
  {
    key: 'company',
    label: 'Company profile',
    desc: 'Name, contact details, address and registration numbers printed on your documents.',
    icon: Building,
    tone: 'brand',
    group: 'business',
    Body: CompanyTab,
    Summary: CompanySummary,
  },
  {
    key: 'branding',
    label: 'Branding',
    desc: 'Your logo on documents, receipts, reports and the sign-in screen. Uploads apply right away.',
    icon: Palette,
    tone: 'info',
    group: 'business',
    Body: BrandingTab,
    Summary: BrandingSummary,
  },
  {
    key: 'prefs',
    label: 'Preferences',
    desc: 'Region, inventory alerts, stock control and default price levels.',
    icon: Sliders,
    tone: 'info',
    group: 'business',
    Body: PreferencesTab,
    Summary: PreferencesSummary,
  },
  {
    key: 'printout',
    label: 'Printouts',
    desc: 'Header, footer and BIR notice on printed documents.',
    icon: FileText,
    tone: 'success',
    group: 'business',
    Body: PrintoutTab,
    Summary: PrintoutSummary,
  },
  {
    key: 'loyalty',
    label: 'Loyalty points',
    desc: 'How customers earn points on purchases and redeem them at checkout.',
    icon: Star,
    tone: 'warning',
    group: 'business',
    needsLoyalty: true,
    Body: LoyaltyTab,
    Summary: LoyaltySummary,
  },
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
    key: 'appearance',
    label: 'Appearance',
    desc: 'Theme and device mode. Theme changes apply immediately.',
    icon: Sun,
    tone: 'muted',
    group: 'device',
    Body: AppearanceTab,
    Summary: AppearanceSummary,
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
  {
    key: 'about',
    label: 'About',
    desc: 'Version and terminal details for support.',
    icon: Info,
    tone: 'muted',
    group: 'device',
    Body: AboutTab,
    Summary: AboutSummary,
  },
];

export const GROUPS = [
  { key: 'business', kicker: 'BUSINESS', note: 'All branches' },
  { key: 'device', kicker: 'THIS DEVICE', note: 'This till only' },
] as const;

/** The pages that the signed-in user may open, and whether the shop's own settings are among them. */
export function useVisiblePages(): { manage: boolean; pages: SettingsPageEntry[] } {
  const user = useTerminalAuth((session) => session.user);
  return { manage: userHasPermission(user, 'settings.manage'), pages: PAGES.filter((page) => isVisible(page, user)) };
}
