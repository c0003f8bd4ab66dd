/** A file that the user has picked or recorded, about to be sent. */
export class FileToSendModel {
  /** In bytes. */
  readonly length: number;

  constructor(readonly file: File) {
    this.length = file.size;
  }
}
