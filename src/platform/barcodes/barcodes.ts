/** Reads the barcodes on packets. */
export interface Barcodes {
  /** The digits of a product's code; null when the picture shows none that can be read without doubt. */
  read(picture: Blob): Promise<string | null>;
}
