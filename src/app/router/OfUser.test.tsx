// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Container, ServiceKey } from '../../core/container';
import { Services, useService } from '../../core/services';
import { AuthService } from '../../session/model/authService';
import { OfUser } from './OfUser';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const key = new ServiceKey<string>('service');

const Sheet = () => useService(key);

function Page() {
  const [isOpen, setOpen] = useState(false);
  return (
    <button type="button" onClick={() => setOpen(true)}>
      {isOpen && <Sheet />}
    </button>
  );
}

test('a user’s page cannot navigate after their sign-out', async () => {
  const container = new Container();
  const status = new BehaviorSubject('authorized');
  container.singleton(AuthService, () => ({ status }) as unknown as AuthService);
  container.pushScope();
  container.singleton(key, () => 'prices');
  await act(async () =>
    createRoot(document.body).render(
      <Services container={container}>
        <OfUser>
          <Page />
        </OfUser>
      </Services>,
    ),
  );
  const button = document.querySelector('button');
  await act(async () => {
    status.next('signedOut');
    void container.popScope();
    button?.click();
  });
  expect(document.body.textContent).toBe('');
});
