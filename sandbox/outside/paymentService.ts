import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { FastifyInstance, FastifyRequest } from 'fastify';

/** These two names of this machine are different sites: they share no cookies. Phones know only one name. */
const otherNames = new Map([
  ['localhost', '127.0.0.1'],
  ['127.0.0.1', 'localhost'],
]);

/** A second port, so that a payment service has another origin than the app. */
export class PaymentService {
  #server: Server | undefined;
  #port = 0;

  /** Takes the next port after that of the sandbox, or any free one. */
  async listen(sandbox: FastifyInstance, host: string): Promise<void> {
    const server = createServer(sandbox.routing);
    const open = (port: number): Promise<void> =>
      new Promise((resolve, reject) => {
        server.once('error', reject);
        server.listen(port, host === 'localhost' ? '127.0.0.1' : host, () => {
          server.off('error', reject);
          resolve();
        });
      });
    const { port } = sandbox.server.address() as AddressInfo;
    await open(port + 1).catch(() => open(0));
    this.#server = server;
    this.#port = (server.address() as AddressInfo).port;
  }

  /** For the browser that has sent this request. */
  originFor({ protocol, hostname }: Pick<FastifyRequest, 'protocol' | 'hostname'>): string {
    return `${protocol}://${otherNames.get(hostname) ?? hostname}:${this.#port}`;
  }

  close(): void {
    this.#server?.close();
    this.#server?.closeAllConnections();
  }
}
