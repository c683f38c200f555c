/** How many base units a quantity of a selling unit holds. */
export function baseQuantity(quantity: number, packSize: number): number {
  return quantity * packSize;
}
