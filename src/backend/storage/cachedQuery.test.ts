import { expect, it } from 'vitest';
import { silentLog } from '../../testing/silentLog';
import { CachedQuery } from './cachedQuery';

it('shows a change although an earlier request brings the value from before it', async () => {
  let value = 'old';
  const answers: (() => void)[] = [];
  const query = new CachedQuery({
    ...{ log: silentLog, tag: 'List', event: 'Load' },
    fetch: async () => {
      const answer = value;
      await new Promise<void>((resolve) => answers.push(resolve));
      return answer;
    },
  });
  const load = query.load();
  await expect.poll(() => answers.length).toBe(1);
  value = 'new';
  const reload = query.reload();
  answers[0]?.();
  await load;
  await expect.poll(() => answers.length).toBe(2);
  answers[1]?.();
  await reload;
  expect(query.known).toBe('new');
});
