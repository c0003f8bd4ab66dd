import type { Barcodes } from './barcodes';

export const browserBarcodes: Barcodes = {
  async read(picture) {
    // Large, and of use only here.
    const { readBarcode } = await import('./read_barcode');
    return readBarcode(picture);
  },
};
