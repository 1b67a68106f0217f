import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { bearerToken } from '../clients/sessions';
import type { Client } from '../clients/state';
import type { World } from '../world';
import { Failure } from './failure';
import { Fields } from './fields';
import { IdempotentCalls } from './idempotentCalls';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE' | 'HEAD';

/** One request with validated access to its data. */
export class Call {
  readonly request: FastifyRequest;
  readonly reply: FastifyReply;

  constructor(request: FastifyRequest, reply: FastifyReply) {
    this.request = request;
    this.reply = reply;
  }

  get query(): Fields {
    return new Fields(this.request.query);
  }

  get body(): Fields {
    return new Fields(this.request.body);
  }

  /** Scheme and host as the caller sees them. */
  get origin(): string {
    return `${this.request.protocol}://${this.request.host}`;
  }

  /** The first language that the caller accepts. */
  get language(): string {
    return this.request.headers['accept-language']?.split(/[,;]/)[0] ?? 'en';
  }

  /** Its `Request-ID`. */
  get id(): string | undefined {
    return this.request.headers['request-id']?.toString();
  }

  get token(): string | undefined {
    return bearerToken(this.request.headers.authorization);
  }

  parameter(name: string): string {
    return new Fields(this.request.params).text(name);
  }
}

export interface UserCall extends Call {
  readonly client: Client;
}

// biome-ignore lint/suspicious/noConfusingVoidType: a handler without a reply returns nothing
type Answer = object | string | void | Promise<object | string | void>;

/**
 * Registers routes by who may call them. The handler's result is the response; no result sends `{}`. A handler that replies
 * itself must return `reply`, otherwise a second response could follow while the first is still being compressed.
 */
export class Routes {
  readonly #server: FastifyInstance;
  readonly #world: World;
  readonly #idempotentCalls: IdempotentCalls;

  constructor(server: FastifyInstance, world: World) {
    this.#server = server;
    this.#world = world;
    this.#idempotentCalls = new IdempotentCalls(world.store, world.clock);
  }

  /** Without a token. */
  open(method: Method, url: string, handle: (call: Call) => Answer): void {
    this.#server.route({
      method,
      url,
      handler: async (request, reply) => {
        const answer = await handle(new Call(request, reply));
        return reply.sent ? reply : (answer ?? {});
      },
    });
  }

  /** With any valid token. */
  device(method: Method, url: string, handle: (call: Call) => Answer): void {
    this.open(method, url, (call) => {
      if (!this.#world.sessions.check(call.token)) throw new Failure(401);
      return handle(call);
    });
  }

  /** With any valid token. The call runs once per request id. */
  deviceOnce(method: Method, url: string, handle: (call: Call) => Answer): void {
    this.device(method, url, (call) => this.#once('device', call, async () => (await handle(call)) ?? {}));
  }

  /** For signed-in clients. A mutating call runs once per request id. */
  user(method: Method, url: string, handle: (call: UserCall) => Answer): void {
    this.open(method, url, (call) => {
      const { clientOf, sessions } = this.#world;
      const client = clientOf(call.token);
      if (!client) {
        // The call itself may have ended the session, and its response was lost.
        const known = this.#idempotentCalls.known(`${sessions.formerClient(call.token)} ${call.id}`);
        if (known) return known;
        throw new Failure(401);
      }
      const answer = async () => (await handle(Object.assign(call, { client }))) ?? {};
      return method === 'GET' || method === 'HEAD' ? answer() : this.#once(client.id, call, answer);
    });
  }

  #once(caller: string, { id }: Call, answer: () => Promise<object | string>): Promise<object | string> {
    const { idempotent_payments: isRemembered = true } = this.#world.store.state.configuration;
    return id && isRemembered ? this.#idempotentCalls.once(`${caller} ${id}`, answer) : answer();
  }
}
