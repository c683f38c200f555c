import { View } from 'react-native';

import type { RoleRow } from '@/client/admin/roles';
import { useOffline } from '@/client/http/useOffline';
import { Button } from '@/kit/controls/Button';
import { Eyebrow } from '@/kit/Eyebrow';
import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetForm } from '@/kit/sheets/SheetForm';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

import type { ChangeLine, RightsLine } from './permissionWords';
import { RightsLines } from './RightsLines';
import { staffOf } from './roleKind';
import type { RoleEditing } from './useRoleEditor';

interface ReviewSheetProps {
  visible: boolean;
  role: RoleRow;
  editing: RoleEditing;
  changes: readonly ChangeLine[];
  risks: readonly RightsLine[];
  onClose: () => void;
}

/** What saving would change, before it happens. */
export function ReviewSheet({ visible, role, editing, changes, risks, onClose }: ReviewSheetProps) {
  const colors = useThemeColors();
  const offline = useOffline();
  const { dirty, busy } = editing;
  const undo = () => {
    editing.discard();
    onClose();
  };
  return (
    <FormSheet visible={visible} maxHeight="88%" onClose={onClose}>
      <SheetHeader title="Review changes" subtitle={`${role.name} · ${staffOf(role)} affected`} onClose={onClose} />
      <SheetForm
        footer={
          <View style={{ gap: 10 }}>
            <Button
              full
              label={`Save ${counted(editing.changes, 'change')}`}
              loading={busy}
              disabled={!dirty || offline}
              onPress={() => editing.save(onClose)}
            />
            <Button full variant="secondary" label="Undo all" disabled={!dirty || busy} onPress={undo} />
          </View>
        }
      >
        {changes.length === 0 ? (
          <Text color="color-text-muted">Nothing changed since the last save.</Text>
        ) : (
          <RightsLines lines={changes} />
        )}
        {risks.length > 0 && (
          <View
            style={{
              gap: 8,
              padding: 12,
              borderRadius: 10,
              borderWidth: 1,
              borderColor: colors['color-warning'],
              backgroundColor: colors['color-warning-soft'],
            }}
          >
            <Eyebrow color="color-warning">SENSITIVE ACCESS THIS ROLE HOLDS</Eyebrow>
            <RightsLines lines={risks} />
          </View>
        )}
      </SheetForm>
    </FormSheet>
  );
}
