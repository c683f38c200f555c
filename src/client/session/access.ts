import { PERMISSIONS, type Permission, type ServerPermission } from '@/rules/permissions';
import type { AuthUser } from '@/rules/records/AuthUser';
import { bool, str } from '@/rules/wire';

type User = AuthUser | null | undefined;

export function userHasPermission(user: User, name: Permission | ServerPermission): boolean {
  return !!user && (user.is_tenant_admin || !!user.role?.permissions.some((granted) => granted.name === name));
}

/** One permission, or several that are only of use together. */
export type Needs = Permission | ServerPermission | readonly Permission[];

export function userHasAll(user: User, needs: Needs = []): boolean {
  return [needs].flat().every((name) => userHasPermission(user, name));
}

/** Module switches apply to everybody, including administrators. */
export function moduleEnabled(user: User, key: string): boolean {
  return user?.modules?.[key] !== false;
}

export function userDisplayName(user: User): string {
  if (!user) return '';
  return [user.first_name, user.last_name].filter(Boolean).join(' ') || user.email || '';
}

/** The price levels that the register and sales orders start with. */
export function channelPriceLevels(user: User): { pos: string | null; order: string | null } {
  const preferences = user?.tenant.preferences;
  return {
    pos: str(preferences?.pos_default_price_level_id),
    order: str(preferences?.order_default_price_level_id),
  };
}

export function allowsLowStockOrdering(user: User): boolean {
  return bool(user?.tenant.preferences?.allow_low_stock_ordering, false);
}

/** Whether prices hold VAT, which a server need not say. */
export function chargesVat(user: User): boolean {
  return bool(user?.tenant.vat_enabled, true);
}

export function canSell(user: User): boolean {
  return userHasPermission(user, PERMISSIONS.posSell);
}

export function canSellToCustomers(user: User): boolean {
  return userHasPermission(user, 'orders.create') && moduleEnabled(user, 'orders');
}
