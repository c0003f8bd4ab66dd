/** What came back for a request; the status is -1 when no response came. */
export class NetworkResponseModel {
  constructor(
    readonly statusCode: number,
    /** Decoded JSON, a text, or bytes when those were asked for; null when there was no response. */
    readonly data: unknown = null,
    /** Set when the network failed and an earlier answer stands in: when that one was asked for. */
    readonly keptSince?: number,
  ) {}

  get isSuccess() {
    return this.statusCode >= 200 && this.statusCode <= 399;
  }

  /** The body of a successful answer; any other status throws an error with the given text. */
  dataOrFail(failure: string): unknown {
    if (!this.isSuccess) throw new Error(failure);
    return this.data;
  }
}
