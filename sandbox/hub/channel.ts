import type { WebSocket } from 'ws';
import type { Clock } from '../clock';
import { readJson } from '../readJson';

/** Terminates every message of the protocol. */
const messageEnd = '\u001e';
const pingMessage = { type: 6 };
const pingInterval = 15_000;
const silenceTimeout = 45_000;
const handshakeTimeout = 15_000;

export interface Invocation {
  /** Missing when the caller expects no reply. */
  readonly id: string | undefined;
  readonly target: string;
  readonly values: readonly unknown[];
}

interface ChannelEvents {
  /** Called after the handshake. */
  opened(): void;
  called(invocation: Invocation): void;
  /** While true, nothing is sent. */
  isSilent(): boolean;
  /** While true, messages in both directions wait. */
  isHeld(): boolean;
  log(direction: 'in' | 'out', message: object): void;
}

/** One socket speaking the SignalR JSON protocol. */
export class Channel {
  readonly #socket: Pick<WebSocket, 'send' | 'close' | 'terminate'>;
  readonly #clock: Clock;
  readonly #events: ChannelEvents;
  #isOpen = false;
  /** Messages after the end are ignored. */
  #isOver = false;
  #received: number;
  #sent: number;
  #held: (() => void)[] = [];

  constructor(socket: Pick<WebSocket, 'send' | 'close' | 'terminate'>, clock: Clock, events: ChannelEvents) {
    this.#socket = socket;
    this.#clock = clock;
    this.#events = events;
    this.#received = this.#sent = clock.now();
  }

  receive(text: string): void {
    this.inTurn(() => this.#take(text));
  }

  /** Runs now, or after everything that is on its way. */
  inTurn(step: () => void): void {
    if (!this.#isOver && (this.#held.length > 0 || this.#events.isHeld())) this.#held.push(step);
    else step();
  }

  #take(text: string): void {
    if (this.#isOver) return;
    this.#received = this.#clock.now();
    for (const part of text.split(messageEnd)) {
      if (part === '') continue;
      const message = parsed(part);
      if (!message) {
        this.#refuse('The message is not a JSON object.');
        return;
      }
      if (this.#isOpen) this.#read(message);
      else this.#shakeHands(message);
    }
  }

  /** Sends an event. It follows the reply of the call that caused it. */
  emit(target: string, ...values: unknown[]): void {
    const text = JSON.stringify({ type: 1, target, arguments: values });
    queueMicrotask(() => {
      if (!this.#isOpen) return;
      this.#write(text);
      this.#events.log('out', { target, arguments: values });
    });
  }

  reply(id: string | undefined, result: object): void {
    if (id !== undefined) this.#send({ type: 3, invocationId: id, result });
  }

  fail(id: string | undefined, error: string): void {
    if (id !== undefined) this.#send({ type: 3, invocationId: id, error });
  }

  /** Call about once a second: sends what was held and pings, and checks timeouts. */
  beat(): void {
    if (this.#events.isHeld()) return;
    this.#release();
    const now = this.#clock.now();
    if (now - this.#received >= (this.#isOpen ? silenceTimeout : handshakeTimeout)) this.#socket.close();
    else if (this.#isOpen && now - this.#sent >= pingInterval) this.#write(JSON.stringify(pingMessage));
  }

  /** Breaks the connection without a close message. */
  cut(): void {
    this.#end();
    this.#socket.terminate();
    this.#release();
  }

  #release(): void {
    for (const step of this.#held.splice(0)) step();
  }

  #shakeHands({ protocol, version }: Readonly<Record<string, unknown>>): void {
    if (protocol !== 'json' || version !== 1) {
      this.#refuse('Only version 1 of the protocol "json" is spoken here.');
      return;
    }
    this.#isOpen = true;
    this.#write('{}');
    this.#events.opened();
  }

  #read({ type, invocationId, target, arguments: values }: Readonly<Record<string, unknown>>): void {
    if (type === 7) this.#socket.close();
    if (type !== 1) return;
    const id = typeof invocationId === 'string' ? invocationId : undefined;
    if (typeof target !== 'string' || !Array.isArray(values)) {
      this.fail(id, 'A call needs a target and arguments.');
      return;
    }
    this.#events.log('in', { target, arguments: values });
    this.#events.called({ id, target, values });
  }

  #refuse(error: string): void {
    this.#write(JSON.stringify(this.#isOpen ? { type: 7, error } : { error }));
    this.#end();
    this.#socket.close();
  }

  #end(): void {
    this.#isOpen = false;
    this.#isOver = true;
  }

  #send(message: object): void {
    this.#write(JSON.stringify(message));
    this.#events.log('out', message);
  }

  #write(text: string): void {
    if (this.#events.isSilent()) return;
    this.#sent = this.#clock.now();
    this.inTurn(() => this.#socket.send(text + messageEnd));
  }
}

function parsed(text: string): Readonly<Record<string, unknown>> | undefined {
  try {
    const value = readJson(text);
    return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : undefined;
  } catch {
    return undefined;
  }
}
