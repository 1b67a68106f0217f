import { lazy, Suspense, useEffect, useState } from 'react';
import { BehaviorSubject } from 'rxjs';
import { useService } from '../core/services';
import { useValue } from '../core/useHolder';
import { ToastHost } from '../design/feedback/toasts';
import { PushServiceKey } from '../notifications/push/feature';
import type { PushMessage } from '../notifications/push/pushMessage';
import type { PushService } from '../notifications/push/pushService';

const MessageCard = lazy(() => import('../design/feedback/MessageCard').then((module) => ({ default: module.MessageCard })));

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
          <MessageCard
            key={message.id ?? message.body}
            title={message.title}
            text={message.body}
            image={message.image}
            onPress={() => pushes.open(message)}
            onClose={pushes.close}
          />
        </Suspense>
      )}
    </ToastHost>
  );
}
