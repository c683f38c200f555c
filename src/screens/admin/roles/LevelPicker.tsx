import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';

import { levelAvailable, LEVELS, withLevel, type AccessLevel, type PermissionModule } from './permissionModel';
import type { ChangeSelection } from './useRoleEditor';

interface LevelPickerProps {
  module: PermissionModule;
  level: AccessLevel | 'custom';
  readOnly: boolean;
  onChange: ChangeSelection;
}

/** How much a role may do in a module. */
export function LevelPicker({ module, level, readOnly, onChange }: LevelPickerProps) {
  const options = LEVELS.map(({ value, label }) => ({
    value,
    label,
    spoken: `${module.name}: ${label}`,
    disabled: readOnly || !levelAvailable(module, value),
    chosenLook: value === 'none' ? ('outlined' as const) : ('brand' as const),
  }));
  return (
    <ChoiceGroup<AccessLevel | 'custom'>
      label={module.name}
      options={options}
      value={level}
      onChange={(next) => next !== 'custom' && onChange((now) => withLevel(now, [module], next))}
    />
  );
}
