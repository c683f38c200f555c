import type { Migration } from './Migration';

export const v04: Migration = {
  version: 4,
  name: 'users_roles',
  sql: `
    CREATE TABLE IF NOT EXISTS roles (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL UNIQUE,
      is_system INTEGER NOT NULL DEFAULT 0,
      created_at TEXT NOT NULL
    );

    CREATE TABLE IF NOT EXISTS role_permissions (
      role_id TEXT NOT NULL REFERENCES roles (id) ON DELETE CASCADE,
      permission TEXT NOT NULL,
      PRIMARY KEY (role_id, permission)
    );

    CREATE TABLE IF NOT EXISTS users (
      id TEXT PRIMARY KEY,
      name TEXT NOT NULL,
      role_id TEXT NOT NULL REFERENCES roles (id),
      secret_method TEXT NOT NULL,
      secret_salt TEXT NOT NULL,
      secret_hash TEXT NOT NULL,
      secret_rounds INTEGER NOT NULL,
      is_active INTEGER NOT NULL DEFAULT 1,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );

    ALTER TABLE pos_transactions ADD COLUMN cashier_id TEXT;
    ALTER TABLE pos_transactions ADD COLUMN voided_by TEXT;
    ALTER TABLE shifts ADD COLUMN user_id TEXT;

    INSERT OR IGNORE INTO roles (id, name, is_system, created_at) VALUES
      ('role_owner', 'Owner', 1, '2026-01-01T00:00:00.000Z'),
      ('role_manager', 'Manager', 1, '2026-01-01T00:00:00.000Z'),
      ('role_cashier', 'Cashier', 1, '2026-01-01T00:00:00.000Z');

    INSERT OR IGNORE INTO role_permissions (role_id, permission) VALUES
      ('role_owner', '*'),
      ('role_manager', 'pos.sell'),
      ('role_manager', 'pos.void'),
      ('role_manager', 'pos.price.override'),
      ('role_manager', 'shift.manage'),
      ('role_manager', 'products.manage'),
      ('role_manager', 'inventory.receive'),
      ('role_manager', 'inventory.adjust'),
      ('role_manager', 'inventory.approve'),
      ('role_manager', 'customers.manage'),
      ('role_manager', 'ar.collect'),
      ('role_manager', 'credit_notes.manage'),
      ('role_manager', 'orders.manage'),
      ('role_manager', 'credit.override'),
      ('role_manager', 'returns.process'),
      ('role_manager', 'returns.approve'),
      ('role_manager', 'expenses.manage'),
      ('role_manager', 'expenses.approve'),
      ('role_manager', 'reports.read'),
      ('role_manager', 'settings.manage'),
      ('role_cashier', 'pos.sell'),
      ('role_cashier', 'shift.manage'),
      ('role_cashier', 'customers.manage'),
      ('role_cashier', 'ar.collect'),
      ('role_cashier', 'returns.process');
  `,
};
