let isMarked = false;

export function hadShop(): boolean {
  return isMarked;
}

export function markShop(): void {
  isMarked = true;
}

export function clearShopMark(): void {
  isMarked = false;
}
