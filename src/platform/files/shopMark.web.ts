const MARK = 'shop-here';

/**
 * Whether this browser has had a shop. When the disk is short of space, it may delete the shop's data, but not this.
 */
export function hadShop(): boolean {
  return localStorage.getItem(MARK) !== null;
}

export function markShop(): void {
  localStorage.setItem(MARK, '1');
}

export function clearShopMark(): void {
  localStorage.removeItem(MARK);
}
