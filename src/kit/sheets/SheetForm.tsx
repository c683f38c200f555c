import type { PropsWithChildren } from 'react';
import { ScrollView } from 'react-native';

/** What stands below the header of a form sheet: the fields and their button. It scrolls when there is little room. */
export function SheetForm({ children }: PropsWithChildren) {
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={{ gap: 14 }}>
      {children}
    </ScrollView>
  );
}
