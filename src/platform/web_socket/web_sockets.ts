export interface WebSocketHandlers {
  /** The connection is there. */
  onOpen(): void;
  onMessage(text: string): void;
  /** Once, also when no connection came about: then there is no code. */
  onClose(code: number | null, reason: string): void;
}

export interface WebSocketChannel {
  /** Texts sent before the connection is there leave as soon as it is. False once it ends: nothing leaves then. */
  send(text: string): boolean;
  close(): void;
}

export interface WebSockets {
  open(url: string, handlers: WebSocketHandlers): WebSocketChannel;
}
