/** The only warehouse of a local device. Every record that has a warehouse on the server belongs to this one. */
export const WAREHOUSE = { id: 'main', name: 'Main Warehouse', is_active: true } as const;

/** The creator or approver of a record as the server sends it, with the whole local name in `first_name`. */
export function person(name: string | null | undefined): { first_name: string; last_name: null } | null {
  return name ? { first_name: name, last_name: null } : null;
}

/** The server's form of a movement's reference type: purchase_order becomes App\Models\PurchaseOrder. */
export function modelRef(type: string | null | undefined): string | null {
  if (!type) return null;
  const words = type.split('_').map((word) => word.charAt(0).toUpperCase() + word.slice(1));
  return `App\\Models\\${words.join('')}`;
}
