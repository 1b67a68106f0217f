import { useEffect } from 'react';
import { MessageCard } from '../../design/feedback/MessageCard';
import type { PushMessage } from './pushMessage';
import type { PushService } from './pushService';

interface Props {
  readonly message: PushMessage;
  readonly pushes: Pick<PushService, 'open' | 'close'>;
}

const timeOnScreen = 60_000;

/** A message that came while the app is open. */
export function PushCard({ message, pushes }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each message has its own time
  useEffect(() => {
    const timer = setTimeout(pushes.close, timeOnScreen);
    return () => clearTimeout(timer);
  }, [message, pushes]);
  return (
    <MessageCard
      title={message.title}
      text={message.body}
      image={message.image}
      onPress={() => pushes.open(message)}
      onClose={pushes.close}
    />
  );
}
