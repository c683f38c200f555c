import { File, Paths } from 'expo-file-system';

const mark = new File(Paths.document, 'shop-here');

/** Whether this device has had a shop. Stored apart from the shop's data, so that a loss of that data is noticed. */
export function hadShop(): boolean {
  return mark.exists;
}

export function markShop(): void {
  if (!mark.exists) mark.create();
}

export function clearShopMark(): void {
  if (mark.exists) mark.delete();
}
