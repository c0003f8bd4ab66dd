/** A frame of the call signalling, as the server sent it. */
export class MessageContainer {
  constructor(readonly json: Readonly<Record<string, unknown>>) {}

  static fromJson(json: Record<string, unknown>) {
    return new MessageContainer(json);
  }

  get action(): string | null {
    return typeof this.json.action === 'string' ? this.json.action : null;
  }
}
