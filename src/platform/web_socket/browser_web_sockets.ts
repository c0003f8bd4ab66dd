import type { WebSocketHandlers, WebSockets } from './web_sockets';

/** What the browser reports when there was no closing frame to read a code from. */
const noCode = 1006;

export const browserWebSockets: WebSockets = {
  open: (url, handlers) => followSocket(new WebSocket(url), handlers),
};

/** Serves every socket that keeps to the standard, in a browser or not. */
export function followSocket(socket: WebSocket, { onOpen, onMessage, onClose }: WebSocketHandlers) {
  let waiting: string[] = [];
  socket.addEventListener('open', () => {
    for (const text of waiting) socket.send(text);
    waiting = [];
    onOpen();
  });
  socket.addEventListener('message', ({ data }) => {
    if (typeof data === 'string') onMessage(data);
  });
  socket.addEventListener('close', ({ code, reason }) => onClose(code === noCode ? null : code, reason));
  return {
    send(text: string) {
      if (socket.readyState === socket.CONNECTING) waiting.push(text);
      else if (socket.readyState === socket.OPEN) socket.send(text);
      else return false;
      return true;
    },
    close: () => socket.close(),
  };
}
