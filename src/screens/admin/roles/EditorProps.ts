import type { RoleRow } from '@/client/admin/roles';

import type { EditorRow } from './editorRows';
import type { PermissionModel, RolePreset } from './permissionModel';
import type { ChangeLine, RightsLine } from './permissionWords';
import type { ChangeSelection, RoleEditing } from './useRoleEditor';

/** What both layouts of the editor draw. */
export interface EditorProps {
  role: RoleRow;
  model: PermissionModel;
  editing: RoleEditing;
  /** Why nothing can be changed here, or null. */
  locked: string | null;
  rows: readonly EditorRow[];
  /** "13 of 80 permissions". */
  totals: string;
  presets: readonly RolePreset[];
  /** The id of the template with the same permissions, if there is one. */
  preset: string | null;
  onPreset: (id: string) => void;
  changes: readonly ChangeLine[];
  risks: readonly RightsLine[];
  onChange: ChangeSelection;
  onToggleOpen: (key: string) => void;
}
