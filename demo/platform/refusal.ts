/** The platform's "no": a status, and a reason for the console and the record. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    reason: string,
    readonly body: unknown = { error: 'refused', message: reason },
  ) {
    super(reason);
  }
}
