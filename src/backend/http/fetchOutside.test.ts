import { expect, it } from 'vitest';
import { oneByOne } from './fetchOutside';

it('an unresponsive service occupies a single connection', async () => {
  const answers: ((response: Response) => void)[] = [];
  const send = oneByOne(() => new Promise((resolve) => answers.push(resolve)));
  const sent = ['/events', '/errors', '/texts'].map((address) => send(address));
  await expect.poll(() => answers.length).toBe(1);
  answers[0]?.(new Response('ok'));
  expect(await (await sent[0])?.text()).toBe('ok');
  await expect.poll(() => answers.length).toBe(2);
});
