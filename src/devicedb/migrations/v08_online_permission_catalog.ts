import type { Migration } from './Migration';

// The names as they were at that time: later changes of the catalogue must not change what this migration did.

/** Gives manager and cashier the rights that they have in a new shop. */
export const FIRST_RIGHTS = [
  `DELETE FROM role_permissions WHERE role_id IN ('role_manager', 'role_cashier')`,
  `INSERT OR IGNORE INTO role_permissions (role_id, permission)
    WITH granted (permission) AS (VALUES
      ('customers.read'), ('customers.create'), ('customers.update'), ('customers.delete'),
      ('products.read'), ('products.create'), ('products.update'), ('products.delete'),
      ('categories.read'), ('categories.create'), ('categories.update'), ('categories.delete'),
      ('inventory.read'), ('inventory.receive'), ('inventory.adjust'), ('inventory.approve_adjustment'),
      ('inventory.dispose'), ('inventory.approve_disposal'), ('inventory.delete'),
      ('orders.read'), ('orders.create'), ('orders.update'), ('orders.delete'), ('orders.cancel'),
      ('orders.return'), ('orders.return.approve'),
      ('payments.read'), ('payments.create'), ('payments.delete'),
      ('expenses.read'), ('expenses.create'), ('expenses.update'), ('expenses.delete'), ('expenses.approve'),
      ('expenses.void'), ('expenses.void.approve'),
      ('reports.read'),
      ('dashboard.view'),
      ('settings.read'), ('settings.update'), ('settings.manage'),
      ('pricing.read'), ('pricing.manage'),
      ('pos.session.read'), ('pos.session.open'), ('pos.session.close'), ('pos.transactions.read'),
      ('pos.transactions.create'), ('pos.transactions.void'), ('pos.transactions.void.approve'),
      ('pos.transactions.return'), ('pos.transactions.return.approve'), ('pos.price.override'),
      ('pos.batch.override'),
      ('approvals.view'), ('approvals.act'), ('approvals.approve'),
      ('distribution.view'), ('distribution.export'), ('distribution.recall'),
      ('loyalty.read'), ('loyalty.adjust'), ('loyalty.config.read'), ('loyalty.config.manage'),
      ('bank_accounts.view'), ('bank_accounts.manage'),
      ('credit_notes.view'), ('credit_notes.create'), ('credit_notes.apply'), ('credit_notes.void')
    )
    SELECT 'role_manager', permission FROM granted`,
  `INSERT OR IGNORE INTO role_permissions (role_id, permission)
    WITH granted (permission) AS (VALUES
      ('pos.session.read'), ('pos.session.open'), ('pos.session.close'), ('pos.transactions.read'),
      ('pos.transactions.create'), ('pos.transactions.void'), ('pos.transactions.return'), ('customers.read'),
      ('customers.create'), ('customers.update'), ('payments.read'), ('payments.create'), ('products.read'),
      ('categories.read')
    )
    SELECT 'role_cashier', permission FROM granted`,
];

export const v08: Migration = {
  version: 8,
  name: 'online_permission_catalog',
  sql: `
    ${FIRST_RIGHTS.join(';\n')};

    INSERT OR IGNORE INTO role_permissions (role_id, permission)
    WITH successors (legacy, permission) AS (VALUES
      ('pos.sell', 'pos.transactions.read'), ('pos.sell', 'pos.transactions.create'),
      ('pos.sell', 'pos.session.read'),
      ('pos.void', 'pos.transactions.void'), ('pos.void', 'pos.transactions.void.approve'),
      ('pos.price.override', 'pos.price.override'),
      ('shift.manage', 'pos.session.read'), ('shift.manage', 'pos.session.open'),
      ('shift.manage', 'pos.session.close'),
      ('products.manage', 'products.read'), ('products.manage', 'products.create'),
      ('products.manage', 'products.update'), ('products.manage', 'products.delete'),
      ('products.manage', 'categories.read'), ('products.manage', 'categories.create'),
      ('products.manage', 'categories.update'), ('products.manage', 'categories.delete'),
      ('products.manage', 'pricing.read'), ('products.manage', 'pricing.manage'),
      ('inventory.receive', 'inventory.read'), ('inventory.receive', 'inventory.receive'),
      ('inventory.adjust', 'inventory.read'), ('inventory.adjust', 'inventory.adjust'),
      ('inventory.adjust', 'inventory.dispose'),
      ('inventory.approve', 'inventory.approve_adjustment'), ('inventory.approve', 'inventory.approve_disposal'),
      ('customers.manage', 'customers.read'), ('customers.manage', 'customers.create'),
      ('customers.manage', 'customers.update'), ('customers.manage', 'customers.delete'),
      ('ar.collect', 'payments.read'), ('ar.collect', 'payments.create'), ('ar.collect', 'payments.delete'),
      ('credit_notes.manage', 'credit_notes.view'), ('credit_notes.manage', 'credit_notes.create'),
      ('credit_notes.manage', 'credit_notes.apply'), ('credit_notes.manage', 'credit_notes.void'),
      ('orders.manage', 'orders.read'), ('orders.manage', 'orders.create'), ('orders.manage', 'orders.update'),
      ('orders.manage', 'orders.delete'), ('orders.manage', 'orders.cancel'),
      ('credit.override', 'approvals.act'),
      ('returns.process', 'pos.transactions.return'), ('returns.process', 'orders.return'),
      ('returns.approve', 'pos.transactions.return.approve'), ('returns.approve', 'orders.return.approve'),
      ('expenses.manage', 'expenses.read'), ('expenses.manage', 'expenses.create'),
      ('expenses.manage', 'expenses.update'), ('expenses.manage', 'expenses.delete'),
      ('expenses.manage', 'expenses.void'),
      ('expenses.approve', 'expenses.approve'), ('expenses.approve', 'expenses.void.approve'),
      ('expenses.approve', 'approvals.view'), ('expenses.approve', 'approvals.act'),
      ('expenses.approve', 'approvals.approve'),
      ('reports.read', 'reports.read'), ('reports.read', 'dashboard.view'),
      ('settings.manage', 'settings.read'), ('settings.manage', 'settings.update'),
      ('settings.manage', 'settings.manage'), ('settings.manage', 'bank_accounts.view'),
      ('settings.manage', 'bank_accounts.manage'), ('settings.manage', 'loyalty.config.read'),
      ('settings.manage', 'loyalty.config.manage'),
      ('users.manage', 'users.read'), ('users.manage', 'users.create'), ('users.manage', 'users.update'),
      ('users.manage', 'users.delete'), ('users.manage', 'users.deactivate'), ('users.manage', 'users.manage'),
      ('users.manage', 'roles.read'), ('users.manage', 'roles.create'), ('users.manage', 'roles.update'),
      ('users.manage', 'roles.delete')
    )
    SELECT held.role_id, successors.permission
    FROM role_permissions held
    JOIN roles ON roles.id = held.role_id AND roles.is_system = 0
    JOIN successors ON successors.legacy = held.permission;

    DELETE FROM role_permissions
    WHERE role_id <> 'role_owner' AND permission IN (
      'pos.sell', 'pos.void', 'shift.manage', 'products.manage', 'inventory.approve', 'customers.manage',
      'ar.collect', 'credit_notes.manage', 'orders.manage', 'credit.override', 'returns.process', 'returns.approve',
      'expenses.manage'
    );
  `,
};
