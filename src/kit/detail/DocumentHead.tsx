import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import type { Tone } from '@/kit/theme/tones';

interface DocumentHeadProps {
  /** The document's number. */
  no: string;
  badges: readonly { label: string; tone: Tone }[];
  /** When it was made, by whom, and the like. */
  about: string;
  /** Where "Back" leads on a tablet. A phone has it in its top bar. */
  backTo: string;
  onBack: () => void;
  actions: ReactNode;
  /** The document's status. */
  children: ReactNode;
}

/** The name and status of a document. */
export function DocumentHead({ no, badges, about, backTo, onBack, actions, children }: DocumentHeadProps) {
  const { tablet } = useShellLayout();
  return (
    <Card style={{ gap: 14, padding: 14 }}>
      {/* On a small tablet, the actions stand below. */}
      <View
        style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end', gap: 12 }}
      >
        {tablet && <ActionButton iconOnly icon={ChevronLeft} label={`Back to ${backTo}`} onPress={onBack} />}
        <View style={{ flex: 1, minWidth: 200, gap: 3 }}>
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
            <Figure selectable size={16} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
              {no}
            </Figure>
            {badges.map((badge) => (
              <Pill key={badge.label} {...badge} />
            ))}
          </View>
          <Text size={12} color="color-text-muted">
            {about}
          </Text>
        </View>
        {actions}
      </View>
      {children}
    </Card>
  );
}
