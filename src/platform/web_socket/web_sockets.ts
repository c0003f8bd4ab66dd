export interface WebSocketHandlers {
  onMessage(text: string): void;
  /** Once, also when no connection came about: then there is no code. */
  onClose(code: number | null, reason: string): void;
}

export interface WebSocketChannel {
  /** Texts sent before the connection is there leave as soon as it is. */
  send(text: string): void;
  close(): void;
}

export interface WebSockets {
  open(url: string, handlers: WebSocketHandlers): WebSocketChannel;
}
