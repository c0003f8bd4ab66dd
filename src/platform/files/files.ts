export type ImageSource = 'camera' | 'gallery';

/** The files that the person has on the phone. */
export interface Files {
  /** Lets them choose one with such an ending; null when they choose none. */
  pickFile(extensions: readonly string[]): Promise<File | null>;
  /** Lets them choose a photo or take a new one; null when they do neither. */
  pickImage(source: ImageSource): Promise<File | null>;
  /** Leaves a file where they find what was downloaded. */
  save(file: File): Promise<void>;
}
