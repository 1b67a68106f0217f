const end = '\u001e';

/** Minimal client that receives the broker's messages. */
export function bareSocket(events: Readonly<Record<string, (records: never) => void>>): void {
  const socket = new WebSocket(`${location.origin.replace('http', 'ws')}/hub`);
  socket.onopen = () => socket.send(`{"protocol":"json","version":1}${end}`);
  socket.onmessage = ({ data }) => {
    for (const text of data.split(end)) {
      if (text === '') continue;
      const { target, arguments: values } = JSON.parse(text);
      events[target]?.(values[0] as never);
    }
  };
}
