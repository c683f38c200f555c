/** Android's camera reads barcodes by itself. */
export {};
