import { expect, it, vi } from 'vitest';
import { Channel } from './channel';

function channel() {
  const clock = { time: 0, now: () => clock.time };
  const socket = { send: vi.fn(), close: vi.fn(), terminate: vi.fn() };
  const events = { opened: vi.fn(), called: vi.fn(), isSilent: () => false, isHeld: () => false, log: vi.fn() };
  const it = new Channel(socket, clock, events);
  const pass = (seconds: number) => {
    for (let i = 0; i < seconds; i++) {
      clock.time += 1000;
      it.beat();
    }
  };
  const sent = () => socket.send.mock.calls.splice(0).map(([text]) => text);
  return { it, socket, events, pass, sent };
}

const handshakeMessage = '{"protocol":"json","version":1}\u001e';

it('pings after 15 idle seconds and closes after 45 seconds without a message', () => {
  const { it, socket, pass, sent } = channel();
  it.receive(handshakeMessage);
  expect(sent()).toEqual(['{}\u001e']);
  pass(14);
  expect(sent()).toEqual([]);
  pass(1);
  expect(sent()).toEqual(['{"type":6}\u001e']);
  it.receive('{"type":6}\u001e');
  pass(44);
  expect(socket.close).not.toHaveBeenCalled();
  pass(1);
  expect(socket.close).toHaveBeenCalled();
});

it('times out after 15 seconds without a handshake', () => {
  const { socket, pass, sent } = channel();
  pass(14);
  expect(socket.close).not.toHaveBeenCalled();
  pass(1);
  expect(socket.close).toHaveBeenCalled();
  expect(sent()).toEqual([]);
});

it.each(['{"protocol":"messagepack","version":1}', 'null', '{'])('rejects the handshake %s and closes', (text) => {
  const { it, socket, events, sent } = channel();
  it.receive(`${text}\u001e`);
  expect(sent()).toEqual([expect.stringContaining('{"error":')]);
  expect(socket.close).toHaveBeenCalled();
  expect(events.opened).not.toHaveBeenCalled();
});

it.each(['{', `{"a":${'['.repeat(9e4)}${']'.repeat(9e4)}}`])('closes after an unreadable message', (text) => {
  const { it, events, socket } = channel();
  for (const each of [handshakeMessage, `${text}\u001e`, handshakeMessage]) it.receive(each);
  expect(events.opened).toHaveBeenCalledOnce();
  expect(socket.close).toHaveBeenCalledOnce();
});

it('reads several messages in one frame', () => {
  const { it, events } = channel();
  it.receive(
    `${handshakeMessage}{"type":1,"invocationId":"0","target":"A","arguments":[1]}\u001e{"type":1,"target":"B","arguments":[]}\u001e`,
  );
  expect(events.called.mock.calls).toEqual([[{ id: '0', target: 'A', values: [1] }], [{ id: undefined, target: 'B', values: [] }]]);
});
