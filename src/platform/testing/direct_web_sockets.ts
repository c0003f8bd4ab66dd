import { followSocket } from '../web_socket/browser_web_sockets';
import type { WebSockets } from '../web_socket/web_sockets';

/** Node has no sockets of its own yet. */
const Socket = typeof WebSocket === 'undefined' ? (await import('ws')).WebSocket : WebSocket;

/** Straight to the server, in a browser as in Node. */
export const directWebSockets: WebSockets = {
  open(url, handlers) {
    const socket = new Socket(url) as WebSocket;
    // Node ends a program when nobody hears that a socket failed. What is heard here is the close that follows.
    socket.addEventListener('error', () => {});
    return followSocket(socket, handlers);
  },
};
