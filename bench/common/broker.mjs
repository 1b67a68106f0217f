// Simulated trading hub: accepts every login and sends the messages of the bench's script.
import { randomUUID } from 'node:crypto';
import { WebSocketServer } from 'ws';

const end = '\u001e';
const accepted = { accessFailed: 0, exception: null, status: 1 };

/** Attached to the server that serves the pages, so that everything has one origin. */
export function playBroker() {
  const sockets = new Set();
  const hub = new WebSocketServer({ noServer: true, perMessageDeflate: false });
  let timers = [];
  let replies = {};
  let sent = 0;

  hub.on('connection', (socket) => {
    socket.on('close', () => sockets.delete(socket));
    socket.on('message', (data) => {
      for (const part of String(data).split(end).filter(Boolean)) {
        const { protocol, invocationId, target } = JSON.parse(part);
        if (protocol) {
          socket.send(`{}${end}`);
          sockets.add(socket);
        }
        if (invocationId) socket.send(JSON.stringify({ type: 3, invocationId, result: { ...accepted, ...replies[target] } }) + end);
      }
    });
  });

  const say = (message) => {
    for (const socket of sockets) socket.send(message + end);
  };

  return {
    say,
    plugin: {
      name: 'broker',
      configurePreviewServer({ middlewares, httpServer }) {
        middlewares.use('/hub/negotiate', (_, response) => {
          const id = randomUUID();
          const availableTransports = [{ transport: 'WebSockets', transferFormats: ['Text'] }];
          response.end(JSON.stringify({ negotiateVersion: 1, connectionId: id, connectionToken: id, availableTransports }));
        });
        httpServer.on('upgrade', (request, socket, head) => {
          hub.handleUpgrade(request, socket, head, (client) => hub.emit('connection', client));
        });
      },
    },
    learn(script) {
      replies = script.replies ?? {};
    },
    /** Sends each list of messages at its own rate and repeats it at the end. */
    begin({ streams }) {
      sent = 0;
      timers = streams.map(({ every, messages }, index) => {
        let next = 0;
        return setInterval(() => {
          say(messages[next++ % messages.length]);
          if (index === 0) sent++;
        }, every);
      });
    },
    /** Messages of the first list sent since `begin`. */
    get sent() {
      return sent;
    },
    stop() {
      timers.forEach(clearInterval);
    },
    /** Sends this many messages as fast as the page accepts them. */
    async rush({ streams: [{ messages }] }, count) {
      for (let i = 0; i < count; i++) {
        say(messages[i % messages.length]);
        while ([...sockets].some(({ bufferedAmount }) => bufferedAmount > 1_000_000)) await new Promise(setImmediate);
      }
    },
    close() {
      this.stop();
      for (const socket of sockets) socket.terminate();
    },
  };
}
