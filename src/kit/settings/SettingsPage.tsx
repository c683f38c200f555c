import { useContext, type ReactNode } from 'react';
import { ScrollView, View } from 'react-native';

import { AboveKeyboard } from '@/kit/AboveKeyboard';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS } from '@/kit/theme/tones';

import { PageMetaContext, type PageMeta } from './PageMetaContext';
import { PAGE_WIDTH } from './SaveBar';

/** The frame of every settings page: its name, its cards, and a bar that stays in place below them. */
export function SettingsPage({ bar, children }: { bar?: ReactNode; children: ReactNode }) {
  const { tablet } = useShellLayout();
  const page = useContext(PageMetaContext);
  return (
    <AboveKeyboard style={{ flex: 1 }}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ alignItems: 'center', padding: tablet ? 24 : 14, paddingBottom: 24 }}
      >
        <View style={{ width: '100%', maxWidth: tablet ? PAGE_WIDTH : undefined, gap: 14 }}>
          {page && <Head {...page} tablet={tablet} />}
          {children}
        </View>
      </ScrollView>
      {bar}
    </AboveKeyboard>
  );
}

function Head({ label, desc, icon: Icon, tone = 'muted', tablet }: PageMeta & { tablet: boolean }) {
  const colors = useThemeColors();
  if (!tablet || !Icon) return <Text color="color-text-muted">{desc}</Text>;
  const { fg, bg } = TONE_TOKENS[tone];
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
      <View
        style={{
          width: 40,
          height: 40,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: 12,
          backgroundColor: colors[bg],
        }}
      >
        <Icon size={20} color={colors[fg]} />
      </View>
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
