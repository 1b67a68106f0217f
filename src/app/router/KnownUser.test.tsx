// @vitest-environment happy-dom
import { act } from 'react';
import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Container } from '../../core/container';
import { NavigationKey } from '../../core/routing/navigation';
import type { User } from '../../session/model/user';
import { UserService } from '../../session/model/userService';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { showPage } from '../../testing/showPage';
import { KnownUser } from './KnownUser';

test('shows the page as soon as a retry has brought the record, and keeps it', async () => {
  const user = new BehaviorSubject<User | undefined>(undefined);
  const refresh = vi.fn(async () => user.next({} as User)).mockRejectedValueOnce(new Error('The broker does not answer'));
  const container = new Container();
  container.singleton(UserService, () => ({ user, refresh }) as unknown as UserService);
  container.singleton(NavigationKey, fakeNavigation);
  await showPage(<KnownUser>Deposit</KnownUser>, container);
  expect(document.body.textContent).not.toContain('Deposit');
  const retry = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Please try again');
  await act(async () => retry?.click());
  await act(async () => user.next(undefined));
  expect(document.body.textContent).toBe('Deposit');
});
