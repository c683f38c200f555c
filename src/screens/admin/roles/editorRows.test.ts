import { expect, test } from 'vitest';

import { editorRows, WHOLE_VIEW, type EditorView } from './editorRows';
import { buildModel } from './permissionModel';

const model = buildModel(
  [
    ['customers', 'read'],
    ['orders', 'read'],
    ['orders', 'void'],
    ['bank_accounts', 'view'],
  ].map(([module = '', action = '']) => ({ id: `${module}.${action}`, module, action })),
);
const saved = new Set(['customers.read']);
const now = new Set(['customers.read', 'orders.void']);
const keysOf = (view: Partial<EditorView>) =>
  editorRows(model, { ...WHOLE_VIEW, ...view }, now, saved).map(({ key }) => key);

test.each([
  [{}, ['sales', 'sales customers', 'sales orders', 'money', 'money bank_accounts']],
  [{ area: 'money' }, ['money', 'money bank_accounts']],
  [{ query: ' VOID' }, ['sales', 'sales orders']],
  [{ query: 'bank_acc' }, ['money', 'money bank_accounts']],
  [{ changedOnly: true }, ['sales', 'sales orders']],
  [{ changedOnly: true, query: 'customers' }, []],
])('%j shows %j', (view, keys) => {
  expect(keysOf(view)).toEqual(keys);
});

test('an area counts also what is filtered out, and only the open module has the selection', () => {
  const [area, orders] = editorRows(model, { ...WHOLE_VIEW, query: 'orders', openKey: 'orders' }, now, saved);
  expect(area).toMatchObject({ granted: 2, total: 3 });
  expect(orders).toMatchObject({
    state: { level: 'custom', granted: 1, summary: 'Can void', changed: true, risky: true, selection: now },
  });
  expect(editorRows(model, WHOLE_VIEW, now, saved)[1]).toMatchObject({ state: { changed: false, selection: null } });
});
