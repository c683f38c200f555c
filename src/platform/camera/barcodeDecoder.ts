/** Android's camera reads barcodes by itself. */
export async function loadDecoder(): Promise<void> {}
