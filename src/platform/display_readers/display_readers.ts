/** A part of a picture: its corner and its size as shares of the whole, from 0 to 1. */
export interface PictureArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface DisplayReading {
  /** Without a decimal point; empty when the picture shows no digits. */
  digits: string;
  /** What the digits were read from: the area alone, in black and white. */
  picture: Blob;
}

/** Reads the digits on a device's display from a photograph. */
export interface DisplayReader {
  read(photo: Blob, area: PictureArea): Promise<DisplayReading>;
  close(): void;
}

export interface DisplayReaders {
  /** It takes a lot of memory until it is closed, and a moment to get ready. */
  open(): DisplayReader;
}
