import { useEffect, useRef, useState } from 'react';
import { Connectivity } from '../../backend/http/connectivity';
import { NamedStores } from '../../backend/storage/namedStores';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { toasts } from '../../design/feedback/toasts';
import { useBackButton } from '../../design/layers/useBackButton';
import { busy } from '../../design/page/busy';
import { WebPageLayer } from '../../design/web/WebPageLayer';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { AuthService } from '../../session/model/authService';
import { UserService } from '../../session/model/userService';
import { ChatSheet } from './ChatSheet';
import { type ChatVisitor, keepVisitor, readVisitor } from './chatVisitor';
import { liveChatAddress } from './liveChatAddress';
import { messagingChannel, messagingChatAddress } from './messagingChat';

/** The support chat above the current page. Users who are not signed in enter their name and address first. */
export function ChatPage() {
  const navigation = useService(NavigationKey);
  const connectivity = useService(Connectivity);
  const store = useService(NamedStores).open('Chat');
  const users = useService(UserService);
  const session = useService(AuthService);
  const findChat = useChatAddress();
  const log = useService(Loggers).get('flowSupportChat');
  const [asked, setAsked] = useState<ChatVisitor>();
  const [chat, setChat] = useState<string>();
  const [isOpening, setOpening] = useState(false);
  const left = useRef<AbortController>(undefined);

  const open = async (visitor: ChatVisitor): Promise<void> => {
    const control = new AbortController();
    left.current = control;
    setOpening(true);
    try {
      const found = await findChat(visitor, control.signal);
      if (!control.signal.aborted) setChat(found);
    } catch (error) {
      log.exception('The chat cannot be opened', error, 'ZendeskChatProvider');
      if (control.signal.aborted) return;
      toasts.fail(error);
      navigation.pop();
    } finally {
      setOpening(false);
    }
  };
  useEffect(() => () => left.current?.abort(), []);
  // Nothing is on screen yet that the back button could close.
  useBackButton(isOpening ? () => navigation.pop() : undefined);

  const user = session.status.value === 'authorized' ? users.user.value : undefined;
  const { id, fullName = '', email = '' } = user ?? {};

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is decided once, when the chat is asked for
  useEffect(() => {
    if (fullName && email) {
      void open({ name: fullName, email });
      return;
    }
    const known = readVisitor(store, id).catch(() => undefined);
    void known.then((typed) => setAsked({ name: fullName || (typed?.name ?? ''), email: email || (typed?.email ?? '') }));
  }, []);

  return (
    <>
      {asked && (
        <ChatSheet
          start={asked}
          onGone={(visitor) => {
            if (!visitor) return navigation.pop();
            log.info('Start support chat with name: ***, email: ***', 'ChatScreen');
            // If storing fails, they are only asked again.
            keepVisitor(store, visitor, id).catch((error: unknown) => log.exception('Not kept', error, 'ChatScreen'));
            void open(visitor);
          }}
        />
      )}
      <WebPageLayer
        page={chat === undefined ? undefined : { url: chat, onEnd: () => setChat(undefined), canReach: () => connectivity.check() }}
        onGone={() => navigation.pop()}
      />
    </>
  );
}

/** Selects the support group for the user's language. */
function useChatAddress(): (visitor: ChatVisitor, signal: AbortSignal) => Promise<string> {
  const build = useService(AppConfiguration);
  const configuration = useService(RemoteConfiguration);
  const { language } = useTexts().locale;
  return async (visitor, signal) => {
    const messaging = build.service('messaging');
    const channel = messagingChannel(configuration.json('zendesk_configuration'), language);
    if (messaging && channel) return busy.during(() => messagingChatAddress(messaging, channel, signal));
    const service = {
      address: build.service('chat'),
      licence: build.service('chatLicence'),
      groups: configuration.json('livechat_groups'),
    };
    return liveChatAddress(service, language, visitor);
  };
}
