import type { CurrentStream } from '@/utils/event_stream';
import type { NetworkKind } from '../connectivity/connectivity';
import type { WebSocketHandlers, WebSockets } from '../web_socket/web_sockets';

/** Sockets of a phone whose network can be switched off: that breaks them, and none comes about meanwhile. */
export const throughNetwork = (sockets: WebSockets, network: CurrentStream<NetworkKind>): WebSockets => ({
  open(url, handlers) {
    if (network.value === 'none') return openNothing(handlers);
    let isOver = false;
    const end = (code: number | null, reason: string) => {
      if (isOver) return;
      isOver = true;
      stop();
      handlers.onClose(code, reason);
    };
    const socket = sockets.open(url, { ...handlers, onClose: end });
    const stop = network.listen((kind) => {
      if (kind !== 'none') return;
      end(null, '');
      socket.close();
    });
    return socket;
  },
});

function openNothing({ onClose }: WebSocketHandlers) {
  queueMicrotask(() => onClose(null, ''));
  return { send: () => false, close() {} };
}
