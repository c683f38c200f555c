import { heldIn, RISKY, type PermissionAction, type PermissionModule, type Selection } from './permissionModel';

/** What a role can do in a module, on one line. */
export function summaryOf(module: PermissionModule, selection: Selection): string {
  const held = heldIn(module, selection);
  if (held.length === 0) return 'No access';
  return `Can ${held.length === module.actions.length ? 'do everything: ' : ''}${wordsOf(held)}`;
}

/** A line of what a role gains, loses or holds. */
export interface RightsLine {
  key: string;
  /** The name of its module. */
  mod: string;
  text: string;
}

export interface ChangeLine extends RightsLine {
  sign: '+' | '−';
}

export function diffLines(modules: readonly PermissionModule[], now: Selection, saved: Selection): ChangeLine[] {
  return modules.flatMap((module) => {
    const line = (sign: ChangeLine['sign'], can: string, actions: readonly PermissionAction[]): ChangeLine[] =>
      actions.length === 0
        ? []
        : [{ key: `${module.key}${sign}`, sign, mod: module.name, text: `${can} ${wordsOf(actions)}` }];
    return [
      ...line(
        '+',
        'can now',
        heldIn(module, now).filter(({ id }) => !saved.has(id)),
      ),
      ...line(
        '−',
        'can no longer',
        heldIn(module, saved).filter(({ id }) => !now.has(id)),
      ),
    ];
  });
}

export function riskyLines(modules: readonly PermissionModule[], selection: Selection): RightsLine[] {
  return modules.flatMap((module) => {
    const risky = heldIn(module, selection).filter(({ tier }) => tier === RISKY);
    return risky.length === 0 ? [] : [{ key: module.key, mod: module.name, text: `— ${wordsOf(risky)}` }];
  });
}

/** "see, add and edit". */
function wordsOf(actions: readonly PermissionAction[]): string {
  const words = actions.map(({ label }) => label.toLowerCase());
  return [words.slice(0, -1).join(', '), ...words.slice(-1)].filter((part) => part !== '').join(' and ');
}
