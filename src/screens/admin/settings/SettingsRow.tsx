import { useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { View } from 'react-native';

import { IconTile } from '@/kit/display/IconTile';
import { Pill } from '@/kit/display/Pill';
import { useUnsaved } from '@/kit/form/drafts';
import { areLettersHuge, linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { SettingsPageEntry } from './pages';
import type { PageSummary } from './PageSummary';

const UNSAVED = { label: 'Unsaved', tone: 'warning' } as const;

export function SettingsRow({ page, first }: { page: SettingsPageEntry; first: boolean }) {
  return <page.Summary>{(summary) => <SummaryRow page={page} first={first} summary={summary} />}</page.Summary>;
}

interface SummaryRowProps {
  page: SettingsPageEntry;
  first: boolean;
  summary: PageSummary;
}

function SummaryRow({ page: { key, label, icon, tone }, first, summary }: SummaryRowProps) {
  const router = useRouter();
  const colors = useThemeColors();
  const unsaved = useUnsaved((drafts) => key in drafts);
  const badge = unsaved ? UNSAVED : summary.badge;
  const below = areLettersHuge();
  const pill = badge && (
    <View>
      <Pill {...badge} />
    </View>
  );
  return (
    <Tappable
      accessibilityLabel={`${label}. ${summary.text}`}
      also={[badge?.label]}
      onPress={() => router.push({ pathname: '/online/settings/[page]', params: { page: key } })}
      style={{
        minHeight: 62,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 12,
        paddingHorizontal: 14,
        paddingVertical: 8,
        borderTopWidth: first ? 0 : 1,
        borderTopColor: colors['color-divider'],
      }}
    >
      <IconTile icon={icon} tone={tone} size={36} radius={10} />
      <View style={{ flex: 1 }}>
        <Text weight="semibold">{label}</Text>
        <Text size={12} color="color-text-muted" numberOfLines={linesOf(1)}>
          {summary.text}
        </Text>
        {below && pill}
      </View>
      {!below && pill}
      <ChevronRight size={18} color={colors['color-text-muted']} />
    </Tappable>
  );
}
