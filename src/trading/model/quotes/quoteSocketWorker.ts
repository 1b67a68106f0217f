import { NewestQuotes } from './newestQuotes';
import type { SocketMessage } from './quoteSocket';

/** Each message contains an address, and the port for its socket. */
addEventListener('message', ({ data: address, ports: [port] }: MessageEvent<string>) => {
  if (!port) return;
  const post = (message: SocketMessage): void => port.postMessage(message);
  post('');
  const socket = new WebSocket(address);
  const quotes = new NewestQuotes(post);
  socket.onopen = () => post({ isOpen: true });
  socket.onmessage = ({ data }) => quotes.take(data);
  socket.onclose = ({ code, reason, wasClean }) => {
    quotes.flush();
    post({ isOpen: false, code, reason, wasClean });
    port.close();
  };
  port.onmessage = ({ data }: MessageEvent<string | undefined>) => {
    if (data === undefined) socket.close();
    else socket.send(data);
  };
});
