import LockKeyhole from 'lucide-react-native/icons/lock-keyhole';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { CenteredPage } from '@/kit/CenteredPage';
import { IconTile } from '@/kit/display/IconTile';
import { ToastHost } from '@/kit/sheets/ToastHost';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';

interface LockPageProps extends PropsWithChildren {
  title: string;
  subtitle: string;
}

/** What is seen of a locked device. */
export function LockPage({ title, subtitle, children }: LockPageProps) {
  return (
    <View style={{ flex: 1 }}>
      <CenteredPage maxWidth={440}>
        <View style={{ alignItems: 'center', gap: SPACE.xs, marginBottom: SPACE.xl }}>
          <IconTile icon={LockKeyhole} tone="brand" size={60} radius={18} />
          <Text size={24} weight="bold" accessibilityRole="header" style={{ marginTop: SPACE.md, textAlign: 'center' }}>
            {title}
          </Text>
          <Text size={14} color="color-text-muted" style={{ textAlign: 'center' }}>
            {subtitle}
          </Text>
        </View>
        <View style={{ gap: SPACE.md }}>{children}</View>
      </CenteredPage>
      <ToastHost />
    </View>
  );
}
