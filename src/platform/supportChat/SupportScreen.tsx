import { type ComponentProps, useLayoutEffect } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { guardSecondTap } from '../../design/layers/guardSecondTap';
import { Screen } from '../../design/page/Screen';
import { SupportChatButton } from './SupportChatButton';

interface Props extends ComponentProps<typeof Screen>, ComponentProps<typeof SupportChatButton> {}

/** A screen with a back button and the support chat. */
export function SupportScreen({ screenName, supportInfo, actions, ...screen }: Props) {
  const navigation = useService(NavigationKey);
  // Some pages consist of several screens with one address.
  useLayoutEffect(guardSecondTap, []);
  const allActions = (
    <>
      <SupportChatButton screenName={screenName} supportInfo={supportInfo} />
      {actions}
    </>
  );
  return <Screen onBack={() => navigation.pop()} actions={allActions} {...screen} />;
}
