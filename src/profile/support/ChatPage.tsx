import { useEffect, useState } from 'react';
import { NamedStores } from '../../backend/storage/namedStores';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { toasts } from '../../design/feedback/toasts';
import { busy } from '../../design/page/busy';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { AuthService } from '../../session/model/authService';
import { UserService } from '../../session/model/userService';
import { ChatSheet } from './ChatSheet';
import { type ChatVisitor, keepVisitor, readVisitor } from './chatVisitor';
import { liveChatAddress } from './liveChatAddress';
import { messagingChannel, messagingChatAddress } from './messagingChat';

/** Leads to the support's chat. Only who is not known yet is asked for name and address first. */
export function ChatPage() {
  const navigation = useService(NavigationKey);
  const build = useService(AppConfiguration);
  const configuration = useService(RemoteConfiguration);
  const store = useService(NamedStores).open('Chat');
  const users = useService(UserService);
  const session = useService(AuthService);
  const log = useService(Loggers).get('flowSupportChat');
  const { locale } = useTexts();
  const [start, setStart] = useState<ChatVisitor>();

  const open = async (visitor: ChatVisitor): Promise<void> => {
    navigation.pop();
    const { language } = locale;
    const channel = messagingChannel(configuration.json('zendesk_configuration'), language);
    const service = {
      address: build.service('chat'),
      licence: build.service('chatLicence'),
      groups: configuration.json('livechat_groups'),
    };
    try {
      const initialUrl = channel
        ? await busy.during(() => messagingChatAddress(build.service('messaging'), channel))
        : liveChatAddress(service, language, visitor);
      void navigation.push(routes.browser.location({ initialUrl }));
    } catch (error) {
      log.exception('The chat cannot be opened', error, 'ChatProvider');
      toasts.fail(error);
    }
  };

  const user = session.status.value === 'authorized' ? users.user.value : undefined;
  const { id, fullName = '', email = '' } = user ?? {};

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is decided once, when the chat is asked for
  useEffect(() => {
    if (fullName && email) {
      void open({ name: fullName, email });
      return;
    }
    const known = readVisitor(store, id).catch(() => undefined);
    void known.then((typed) => setStart({ name: fullName || (typed?.name ?? ''), email: email || (typed?.email ?? '') }));
  }, []);

  return (
    start && (
      <ChatSheet
        start={start}
        onKeep={(visitor) => keepVisitor(store, visitor, id)}
        onGone={(visitor) => (visitor ? open(visitor) : navigation.pop())}
      />
    )
  );
}
