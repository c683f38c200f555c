import type { UnitDraft } from '@/client/admin/units';
import { useSaveUnit } from '@/client/admin/useReferenceData';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { useThemeColor } from '@/kit/theme/tokens';

interface UnitFormProps {
  start: UnitDraft;
  place: string;
  onClose: () => void;
}

export function UnitForm({ start, place, onClose }: UnitFormProps) {
  const form = useForm({ start, errors: unitErrors, write: useSaveUnit(), onSaved: onClose });
  const { isActive, locked } = form.draft;
  const raised = useThemeColor('color-surface-raised');
  return (
    <RecordForm form={form} title={start.id === undefined ? 'New unit' : 'Edit unit'} place={place} onClose={onClose}>
      <FormText
        req={!locked}
        form={form}
        name="name"
        label="Unit name"
        placeholder="e.g. box"
        maxLength={20}
        editable={!locked}
        style={locked && { backgroundColor: raised }}
        hint={locked ? 'A built-in unit keeps its name' : undefined}
      />
      <FormText
        form={form}
        name="content"
        label="Default content unit"
        placeholder="Optional, e.g. pcs"
        maxLength={20}
      />
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
    </RecordForm>
  );
}

function unitErrors({ name }: UnitDraft) {
  return { name: name.trim() === '' ? '' : undefined };
}
