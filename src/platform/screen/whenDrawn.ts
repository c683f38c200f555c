/** Long work runs beside this code here, so the screen changes meanwhile. */
export async function whenDrawn(): Promise<void> {}
