import { lazy, Suspense, useEffect, useState } from 'react';
import { BehaviorSubject } from 'rxjs';
import { useService } from '../core/services';
import { useValue } from '../core/useHolder';
import { ToastHost } from '../design/feedback/toasts';
import { PushServiceKey } from '../notifications/push/feature';
import type { PushMessage } from '../notifications/push/pushMessage';
import type { PushService } from '../notifications/push/pushService';

const PushCard = lazy(() => import('../notifications/push/PushCard').then((module) => ({ default: module.PushCard })));

const none = new BehaviorSubject<PushMessage | undefined>(undefined);

/** What the app says, and below it what the broker has just told. */
export function Messages() {
  const starting = useService(PushServiceKey);
  const [pushes, setPushes] = useState<PushService>();
  useEffect(() => void starting.then(setPushes, () => undefined), [starting]);
  const message = useValue(pushes?.card ?? none);
  return (
    <ToastHost>
      {message && pushes && (
        <Suspense>
          <PushCard key={message.id} message={message} pushes={pushes} />
        </Suspense>
      )}
    </ToastHost>
  );
}
