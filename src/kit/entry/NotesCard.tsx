import { useState } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Input } from '@/kit/fields/Input';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';

interface NotesCardProps {
  /** What is worth a note, in a few words and as an example. */
  hint: string;
  placeholder: string;
  notes: string;
  onChange: (notes: string) => void;
}

/** Folded until someone has something to note. */
export function NotesCard({ hint, placeholder, notes, onChange }: NotesCardProps) {
  const [open, setOpen] = useState(false);
  const blank = notes.trim() === '';
  const action = blank ? 'Add note' : 'Edit';
  return (
    <Card style={{ gap: 12, padding: 14 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        <View style={{ flex: 1 }}>
          <Text size={13.5} weight="bold" accessibilityRole="header">
            Notes
          </Text>
          <Text size={11.5} color="color-text-muted" numberOfLines={1}>
            {blank ? hint : notes}
          </Text>
        </View>
        <Tappable aria-expanded={open} hitSlop={14} onPress={() => setOpen(!open)}>
          <Text size={12.5} weight="bold" color="color-brand-strong">
            {open ? 'Done' : action}
          </Text>
        </Tappable>
      </View>
      {open && (
        <Input
          multiline
          autoFocus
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
