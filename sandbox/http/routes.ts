import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { bearerToken } from '../clients/sessions';
import type { Client } from '../clients/state';
import type { World } from '../world';
import { CarriedOut } from './carriedOut';
import { Failure } from './failure';
import { Fields } from './fields';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE' | 'HEAD';

/** One request, read with checks. */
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

  /** Scheme and host under which the caller sees the sandbox. */
  get origin(): string {
    return `${this.request.protocol}://${this.request.host}`;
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
 * Addresses by who may call them. A handler's result is the answer; none gives `{}`. One that answers by itself returns its
 * `reply`, which is waited for: else a second answer could follow while the first is still being packed.
 */
export class Routes {
  readonly #server: FastifyInstance;
  readonly #world: World;
  readonly #carriedOut = new CarriedOut<Answer>();

  constructor(server: FastifyInstance, world: World) {
    this.#server = server;
    this.#world = world;
  }

  /** For everybody. */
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

  /** For every valid token. */
  device(method: Method, url: string, handle: (call: Call) => Answer): void {
    this.open(method, url, (call) => {
      if (!this.#world.sessions.check(call.token)) throw new Failure(401);
      return handle(call);
    });
  }

  /** For signed-in clients. What changes something is carried out once for each id of a call. */
  user(method: Method, url: string, handle: (call: UserCall) => Answer): void {
    this.open(method, url, (call) => {
      const client = this.#world.clientOf(call.token);
      if (!client) throw new Failure(401);
      const answer = () => handle(Object.assign(call, { client })) ?? {};
      const { 'request-id': id } = call.request.headers;
      return method === 'GET' || method === 'HEAD' || !id ? answer() : this.#carriedOut.once(`${client.id} ${id}`, answer);
    });
  }
}
