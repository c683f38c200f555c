import type { RecordAction } from '@/kit/records/RecordDrawer';

interface Switchable {
  id: string;
  isActive: boolean;
  isSystem: boolean;
}

interface Deeds {
  /** The question before it is deleted. */
  question: RecordAction['question'];
  remove: (id: string) => void;
  toggle: (change: { id: string; active: boolean }) => void;
  edit: () => void;
}

/** The actions of a record that can be switched off, and that can't be deleted if every shop needs it. */
export function switchableActions({ id, isActive, isSystem }: Switchable, deeds: Deeds): RecordAction[] {
  const { question, remove, toggle, edit } = deeds;
  const deletion: RecordAction = {
    key: 'delete',
    label: 'Delete',
    variant: 'danger',
    question,
    onPress: () => remove(id),
  };
  return [
    ...(isSystem ? [] : [deletion]),
    {
      key: 'toggle',
      label: isActive ? 'Disable' : 'Enable',
      variant: 'outline',
      onPress: () => toggle({ id, active: !isActive }),
    },
    { key: 'edit', label: 'Edit', variant: 'primary', onPress: edit },
  ];
}
