import { useContext, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { IconTile } from '@/kit/display/IconTile';
import { FormPage } from '@/kit/form/FormPage';
import type { Form } from '@/kit/form/useForm';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';

import { PageMetaContext, type PageMeta } from './PageMetaContext';
import { PAGE_WIDTH, SaveBar } from './SaveBar';

interface SettingsPageProps extends PropsWithChildren {
  /** For a page that is one form. */
  form?: Pick<Form<object, unknown>, 'dirty' | 'wrong' | 'busy' | 'save' | 'discard'>;
  /** Saved on this device, so it needs no connection. */
  onDevice?: boolean;
}

/** The frame of every settings page: its title, its cards, and a bar that stays below them. */
export function SettingsPage({ form, onDevice = false, children }: SettingsPageProps) {
  const { tablet } = useShellLayout();
  const page = useContext(PageMetaContext);
  const offline = useSyncStatus(({ online }) => !online && !onDevice);
  const bar = form && (
    <SaveBar
      dirty={form.dirty}
      errors={form.wrong}
      saving={form.busy}
      onDevice={onDevice}
      onSave={form.save}
      onDiscard={form.discard}
    />
  );
  return (
    <FormPage bar={bar} maxWidth={PAGE_WIDTH} onEnd={form?.dirty && !offline ? form.save : undefined}>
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
