import {
  countIn,
  heldIn,
  levelOf,
  RISKY,
  type AccessLevel,
  type PermissionArea,
  type PermissionModel,
  type PermissionModule,
  type Selection,
} from './permissionModel';
import { summaryOf } from './permissionWords';

/** What the editor shows of a model. */
export interface EditorView {
  /** An area's id, or "all". */
  area: string;
  query: string;
  changedOnly: boolean;
  /** The module whose actions show. */
  openKey: string | null;
}

export const WHOLE_VIEW: EditorView = { area: 'all', query: '', changedOnly: false, openKey: null };

/**
 * A module and its level. Only the open one receives the selection, so that the others needn't be redrawn with each
 * change.
 */
export interface ModuleState {
  module: PermissionModule;
  level: AccessLevel | 'custom';
  granted: number;
  summary: string;
  changed: boolean;
  risky: boolean;
  selection: Selection | null;
}

export type EditorRow =
  | { key: string; area: PermissionArea; granted: number; total: number }
  | { key: string; state: ModuleState };

export function editorRows(model: PermissionModel, view: EditorView, now: Selection, saved: Selection): EditorRow[] {
  const wanted = view.query.trim().toLowerCase();
  return model.areas.flatMap((area): EditorRow[] => {
    if (view.area !== 'all' && view.area !== area.id) return [];
    const shown = area.modules.filter(
      (module) => matches(module, wanted) && (!view.changedOnly || isChanged(module, now, saved)),
    );
    if (shown.length === 0) return [];
    return [
      { key: area.id, area, ...countIn(area.modules, now) },
      ...shown.map((module) => ({
        key: `${area.id} ${module.key}`,
        state: stateOf(module, view.openKey === module.key, now, saved),
      })),
    ];
  });
}

function matches({ key, name, actions }: PermissionModule, wanted: string): boolean {
  return [name, key, ...actions.flatMap(({ label, action }) => [label, action])].some((text) =>
    text.toLowerCase().includes(wanted),
  );
}

function isChanged({ actions }: PermissionModule, now: Selection, saved: Selection): boolean {
  return actions.some(({ id }) => now.has(id) !== saved.has(id));
}

function stateOf(module: PermissionModule, open: boolean, now: Selection, saved: Selection): ModuleState {
  const held = heldIn(module, now);
  return {
    module,
    level: levelOf(module, now),
    granted: held.length,
    summary: summaryOf(module, now),
    changed: isChanged(module, now, saved),
    risky: held.some(({ tier }) => tier === RISKY),
    selection: open ? now : null,
  };
}
