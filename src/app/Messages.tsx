import { useRouterState } from '@tanstack/react-router';
import { type ComponentProps, useEffect, useState } from 'react';
import { BehaviorSubject } from 'rxjs';
import { useService } from '../core/services';
import { useCode } from '../core/state/useCode';
import { useValue } from '../core/state/useHolder';
import type { MessageCard } from '../design/feedback/MessageCard';
import { MessageHost } from '../design/feedback/MessageHost';
import { ToastHost, toasts } from '../design/feedback/toasts';
import { isPaymentOpen$ } from '../money/deposits/isPaymentOpen';
import { notificationLanguage } from '../notifications/model/notification';
import { PushServiceKey } from '../notifications/push/feature';
import type { PushService, ShownMessage } from '../notifications/push/pushService';
import { whenIdle } from '../platform/whenIdle';
import { isAlreadyShown } from './isAlreadyShown';
import type { AppRouter } from './router/buildAppRouter';

const loadCard = () => import('../design/feedback/MessageCard').then((module) => module.MessageCard);

const none = new BehaviorSubject<ShownMessage | undefined>(undefined);

/** Toasts of the app, and the current push message. */
export function Messages({ router }: { readonly router: AppRouter }) {
  const starting = useService(PushServiceKey);
  const [pushes, setPushes] = useState<PushService>();
  useEffect(() => {
    starting.then(setPushes).catch(() => undefined);
    // Prefetched: after a release, the first message would otherwise reload the page to get the code of its card.
    starting
      .then(whenIdle)
      .then(loadCard)
      .catch(() => undefined);
  }, [starting]);
  const message = useValue(pushes?.card ?? none);
  const about = useValue(toasts.current)?.about;
  const isPaying = useValue(isPaymentOpen$);
  const isTold = useRouterState({ router, select: ({ location }) => isAlreadyShown(location.pathname, about, message?.link, isPaying) });
  // On a phone on its side, a message would cover keys.
  const isTypingCode = useRouterState({ router, select: ({ location }) => location.pathname.startsWith('/access-code') });
  useEffect(() => {
    if (isTold) pushes?.close();
  }, [isTold, pushes]);
  return (
    <>
      <ToastHost />
      {message && pushes && !isTold && !isTypingCode && (
        <Card
          key={message.arrival}
          message={message}
          title={message.title}
          text={message.body}
          lang={notificationLanguage}
          image={message.image}
          onPress={() => pushes.open(message)}
          onClose={pushes.close}
        />
      )}
    </>
  );
}

/** If its code cannot be loaded, the message is only in the list. */
function Card(props: ComponentProps<typeof MessageCard>) {
  const [{ data: Loaded }] = useCode(loadCard);
  return (
    Loaded && (
      <MessageHost>
        <Loaded {...props} />
      </MessageHost>
    )
  );
}
