import type { DisplayReading, PictureArea } from './display_readers';

/** Where the worker finds its libraries and what they were taught. */
export interface ReaderFiles {
  openCv: string;
  tesseract: string;
  trainedData: string;
}

export type ToReader = { files: ReaderFiles } | { photo: Blob; area: PictureArea };
export type FromReader = { reading: DisplayReading } | { failure: string };
