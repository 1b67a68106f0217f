// @vitest-environment happy-dom
import { act } from 'react';
import { expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { toasts } from '../../design/feedback/toasts';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { UserService } from '../../session/model/userService';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { showPage } from '../../testing/showPage';
import { AccountDeletionPage } from './AccountDeletionPage';

const press = (text: string): Promise<void> =>
  act(async () => [...document.querySelectorAll<HTMLElement>('button, label')].find((each) => each.textContent === text)?.click());

it('requests the deletion once after two confirmations, and again after a failure', async () => {
  const navigation = fakeNavigation();
  const fail = vi.spyOn(toasts, 'fail');
  const requestDeletion = vi.fn(() => Promise.resolve());
  const container = new Container();
  container.singleton(UserService, () => ({ requestDeletion }) as unknown as UserService);
  container.singleton(NavigationKey, () => navigation);
  container.singleton(Analytics, () => ({ logEvent: () => undefined }) as unknown as Analytics);
  container.singleton(AppConfiguration, () => new AppConfiguration({}));
  container.singleton(Loggers, () => new Loggers({ common: 'none' }, []));
  await showPage(<AccountDeletionPage />, container);

  await press('Delete My Account');
  expect(document.querySelector('dialog')).toBeNull();
  await act(async () => document.querySelector('input')?.click());
  await press('Delete My Account');
  expect(requestDeletion).not.toHaveBeenCalled();

  let refuse: (error: Error) => void = () => undefined;
  requestDeletion.mockReturnValueOnce(
    new Promise((_, reject) => {
      refuse = reject;
    }),
  );
  await press('Confirm');
  await press('Confirm');
  await act(async () => document.querySelector<HTMLElement>('dialog [data-handle]')?.click());
  expect(document.querySelector('dialog [aria-busy]')).not.toBeNull();
  const failure = new NetworkUnavailableFailure();
  await act(async () => refuse(failure));
  expect(fail).toHaveBeenCalledExactlyOnceWith(failure);
  expect(navigation.replace).not.toHaveBeenCalled();

  await press('Delete My Account');
  await press('Confirm');
  expect(requestDeletion).toHaveBeenCalledTimes(2);
  expect(navigation.replace).toHaveBeenCalledWith('/profile-details/delete-success', expect.anything());
});
