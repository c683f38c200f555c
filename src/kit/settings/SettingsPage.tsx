import { useContext, type ReactNode } from 'react';
import { View } from 'react-native';

import { IconTile } from '@/kit/display/IconTile';
import { FormPage } from '@/kit/form/FormPage';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';

import { PageMetaContext, type PageMeta } from './PageMetaContext';
import { PAGE_WIDTH } from './SaveBar';

/** The frame of every settings page: its name, its cards, and a bar that stays in place below them. */
export function SettingsPage({ bar, children }: { bar?: ReactNode; children: ReactNode }) {
  const { tablet } = useShellLayout();
  const page = useContext(PageMetaContext);
  return (
    <FormPage bar={bar} maxWidth={PAGE_WIDTH}>
      {page && <Head {...page} tablet={tablet} />}
      {children}
    </FormPage>
  );
}

function Head({ label, desc, icon, tone = 'muted', tablet }: PageMeta & { tablet: boolean }) {
  if (!tablet || !icon) return <Text color="color-text-muted">{desc}</Text>;
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
      <IconTile icon={icon} tone={tone} size={40} radius={12} />
      <View style={{ flex: 1 }}>
        <Text size={18} weight="bold" accessibilityRole="header">
          {label}
        </Text>
        <Text size={13} color="color-text-muted">
          {desc}
        </Text>
      </View>
    </View>
  );
}
