import { connect, createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';

/** How browsers begin a WebSocket. */
const upgrade = /^upgrade: websocket/im;

/**
 * A proxy that passes everything on to `port` as a slow network would, WebSockets included: the browser's own emulation leaves them out.
 * Costs as much as https with HTTP/2: two round trips for the first connection and for each WebSocket, none for further requests.
 * `latency`: milliseconds for a round trip; `bandwidth`: bytes a second in each direction, which all connections share.
 */
export async function slowNetwork(port, { latency, bandwidth }) {
  const sockets = new Set();
  let isFirst = true;
  const costOf = (chunk) => {
    const isNew = isFirst || upgrade.test(String(chunk));
    isFirst = false;
    return isNew ? 2 * latency : 0;
  };

  const line = (bytesPerSecond) => {
    let freeAt = 0;
    return (from, to, cost = () => 0) => {
      let openAt = 0;
      let delivered = Promise.resolve();
      const deliver = (at, act) => {
        delivered = delivered.then(() => wait(Math.max(0, at - performance.now()))).then(act);
      };
      from.on('data', (chunk) => {
        const now = performance.now();
        openAt = Math.max(openAt, now + cost(chunk));
        freeAt = Math.max(freeAt, now) + (chunk.length / bytesPerSecond) * 1000;
        deliver(Math.max(freeAt, openAt) + latency / 2, () => to.writable && to.write(chunk));
      });
      from.on('end', () => deliver(0, () => to.end()));
    };
  };
  const [up, down] = [line(bandwidth.up), line(bandwidth.down)];

  const server = createServer((browser) => {
    const broker = connect(port, '127.0.0.1');
    for (const [socket, other] of [
      [browser, broker],
      [broker, browser],
    ]) {
      sockets.add(socket);
      socket.setNoDelay(true);
      socket.on('error', () => other.destroy());
      socket.on('close', () => sockets.delete(socket));
    }
    up(browser, broker, costOf);
    down(broker, browser);
  });
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${server.address().port}`,
    close() {
      for (const socket of sockets) socket.destroy();
      server.close();
    },
  };
}
