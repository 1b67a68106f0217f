import { randomUUID } from 'node:crypto';
import { startSandbox } from './server';

type Json = Record<string, unknown>;

export interface Answer {
  readonly status: number;
  readonly headers: Headers;
  readonly text: string;
  readonly json: ReturnType<typeof JSON.parse>;
}

/** A sandbox for one test file, with a clock that only the test moves. */
export async function testSandbox(options: Omit<Parameters<typeof startSandbox>[0] & object, 'clock'> = {}) {
  let now = Date.UTC(2026, 2, 2, 9, 30);
  const sandbox = await startSandbox({ ...options, clock: { now: () => now } });

  const call = async (method: string, path: string, body?: Json | FormData | string, token?: string, extra = {}): Promise<Answer> => {
    const isForm = body instanceof FormData;
    const response = await fetch(sandbox.url + path, {
      method,
      redirect: 'manual',
      headers: {
        ...(body !== undefined && !isForm && { 'content-type': 'application/json' }),
        ...(token && { authorization: `Bearer ${token}` }),
        ...extra,
      },
      ...(body !== undefined && { body: isForm || typeof body === 'string' ? body : JSON.stringify(body) }),
    });
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.includes('json');
    return {
      status: response.status,
      headers: response.headers,
      text,
      json: isJson && !text.startsWith('<') ? JSON.parse(text) : undefined,
    };
  };

  return {
    ...sandbox,
    call,
    /** Advances the clock. */
    pass: (seconds: number): void => {
      now += seconds * 1000;
    },
    /** Each time on another device, because the next sign-in on the same one would end the session. */
    signIn: async (login = 'alex@example.com', password = 'Secret123') =>
      (await call('POST', '/api/auth/v1/signin/mobile-user', { login, password, deviceSerialNumber: randomUUID() })).json
        .accessToken as string,
    device: async () => (await call('POST', '/api/auth/v1/signin/device', { deviceSerialNumber: 'dev-1' })).json.accessToken as string,
  };
}
