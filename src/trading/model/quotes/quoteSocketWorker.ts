import { NewestQuotes } from './newestQuotes';
import type { SocketNews } from './quoteSocket';

/** Each message contains an address, and the port for its socket. */
addEventListener('message', ({ data: address, ports: [port] }: MessageEvent<string>) => {
  if (!port) return;
  const tell = (news: SocketNews): void => port.postMessage(news);
  tell('');
  const socket = new WebSocket(address);
  const quotes = new NewestQuotes(tell);
  socket.onopen = () => tell({ isOpen: true });
  socket.onmessage = ({ data }) => quotes.take(data);
  socket.onclose = ({ code, reason, wasClean }) => {
    quotes.flush();
    tell({ isOpen: false, code, reason, wasClean });
    port.close();
  };
  port.onmessage = ({ data }: MessageEvent<string | undefined>) => {
    if (data === undefined) socket.close();
    else socket.send(data);
  };
});
