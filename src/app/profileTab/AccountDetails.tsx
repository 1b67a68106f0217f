import type { ComponentProps } from 'react';
import { AccountDetailsPage } from '../../accounts/details/AccountDetailsPage';
import { HeaderEnd } from '../../accounts/list/headerEnd';
import { NotificationsBell } from '../../notifications/list/NotificationsBell';

const bell = <NotificationsBell />;

/** The details of an account, with the notifications in the header. */
export function AccountDetails(page: ComponentProps<typeof AccountDetailsPage>) {
  return (
    <HeaderEnd value={bell}>
      <AccountDetailsPage {...page} />
    </HeaderEnd>
  );
}
