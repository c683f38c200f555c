import { useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Input } from '@/kit/fields/Input';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';

interface NotesCardProps extends PropsWithChildren {
  title?: string;
  /** What is worth a note, in a few words and as an example. */
  hint: string;
  placeholder: string;
  notes: string;
  /** What the children hold, in a few words, or empty. */
  also?: string;
  onChange: (notes: string) => void;
}

/** Folded until someone has something to note. The children are other fields that few fill in. */
export function NotesCard(props: NotesCardProps) {
  const { title = 'Notes', hint, placeholder, notes, also = '', onChange, children } = props;
  const [open, setOpen] = useState(false);
  const summary = [also, notes.trim()].filter(Boolean).join(' · ');
  const first = children ? 'Add' : 'Add note';
  const action = summary === '' ? first : 'Edit';
  return (
    <Card style={{ gap: 12, padding: 14 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        <View style={{ flex: 1 }}>
          <Text size={13.5} weight="bold" accessibilityRole="header">
            {title}
          </Text>
          <Text size={11.5} color="color-text-muted" numberOfLines={linesOf(2)}>
            {summary || hint}
          </Text>
        </View>
        <Tappable aria-expanded={open} hitSlop={14} onPress={() => setOpen(!open)}>
          <Text size={12.5} weight="bold" color="color-brand-strong">
            {open ? 'Done' : action}
          </Text>
        </Tappable>
      </View>
      {open && children}
      {open && (
        <Input
          multiline
          autoFocus={!children}
          accessibilityLabel="Notes"
          placeholder={placeholder}
          value={notes}
          onChangeText={onChange}
          style={{ height: 92 }}
        />
      )}
    </Card>
  );
}
