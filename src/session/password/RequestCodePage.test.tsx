// @vitest-environment happy-dom
import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import { HttpClient } from '../../backend/http/httpClient';
import { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { Countries } from '../../platform/countries/countries';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { showPage } from '../../testing/showPage';
import { silentLog } from '../../testing/silentLog';
import { UserService } from '../model/userService';
import { ChangePasswordPage } from './RequestCodePage';

const nowhere = () => undefined;
const countries = {
  list: new BehaviorSubject([]),
  isMissing$: new BehaviorSubject(false),
  load: async () => [],
  byId: nowhere,
  byPhoneCode: nowhere,
  byIso: nowhere,
};

it.each([
  [{ phone: '7700900123', email: 'sam@example.com' }, 'phone'],
  [{ email: 'sam@example.com' }, 'email'],
  [{}, undefined],
])('a user with the contacts %o changes the password with a code by %s', async (user, provider) => {
  const container = new Container();
  container.singleton(UserService, () => ({ user: new BehaviorSubject(user) }) as unknown as UserService);
  container.singleton(Countries, () => countries as unknown as Countries);
  container.singleton(HttpClient, () => ({}) as HttpClient);
  container.singleton(AppConfiguration, () => new AppConfiguration({}));
  container.singleton(Analytics, () => ({}) as Analytics);
  container.singleton(NavigationKey, fakeNavigation);
  container.singleton(Loggers, () => ({ get: () => silentLog }) as unknown as Loggers);
  const params = {
    confirmationCodeProvider: 'phone',
    initialCountryIso: undefined,
    initialPhone: undefined,
    initialEmail: undefined,
  } as const;
  const leave = await showPage(<ChangePasswordPage params={params} extra={undefined} />, container);
  expect(document.querySelector<HTMLInputElement>('[type=radio]:checked')?.value).toBe(provider);
  leave();
});
