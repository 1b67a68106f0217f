import type { HttpClient } from '../../backend/http/httpClient';
import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { busy } from '../../design/page/busy';
import { findWebPage } from '../../platform/webPages';
import type { AuthService } from '../../session/model/authService';
import type { User } from '../../session/model/user';
import type { UserService } from '../../session/model/userService';
import type { KYCService } from '../../verification/model/kycService';

type ProfileDetailsEvent =
  | { readonly type: 'UserChangedEvent' }
  | { readonly type: 'RefreshProfileDetailsEvent' }
  | { readonly type: 'VerifyUserEvent' }
  | { readonly type: 'EditProfileEvent' }
  | { readonly type: 'LogOutEvent' }
  | { readonly type: 'DeleteAccountEvent' };

export interface ProfileDetailsData {
  readonly user: User;
  /** State of the last refresh. Known data stays in any case. */
  readonly loadingState: 'isLoading' | 'isFailed' | 'isReady';
}

interface Services {
  readonly users: Pick<UserService, 'user' | 'refresh' | 'isDeletionRequested'>;
  readonly session: Pick<AuthService, 'signOut'>;
  readonly kyc: Pick<KYCService, 'verifyClient'>;
  readonly client: Pick<HttpClient, 'send'>;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly openWebPage: (url: string) => void;
  readonly log: Logger;
}

export class ProfileDetailsHolder extends StateHolder<ProfileDetailsEvent, ProfileDetailsData, Services> {
  protected readonly name = 'ProfileDetailsHolder';

  constructor(services: Services) {
    const user = services.users.user.value;
    if (user) super(services, { data: { user, loadingState: 'isReady' } });
    else super(services, { isLoading: true }, { type: 'RefreshProfileDetailsEvent' });
    this.follow(services.users.user, () => ({ type: 'UserChangedEvent' }));
  }

  protected readonly handlers: Handlers<ProfileDetailsEvent> = {
    UserChangedEvent: () => {
      const user = this.services.users.user.value;
      const { data } = this.state;
      if (user === data?.user) return;
      // Clears the page after a sign-out.
      this.change({ isLoading: false, data: user && { user, loadingState: data?.loadingState ?? 'isReady' } });
    },

    RefreshProfileDetailsEvent: async () => {
      if (!this.state.data) this.change({ isLoading: true });
      this.changeData({ loadingState: 'isLoading' });
      try {
        await this.services.users.refresh();
        this.changeData({ loadingState: 'isReady' });
      } catch (error) {
        if (!this.state.data) throw error;
        this.log.exception('The user cannot be refreshed', error, this.name);
        this.changeData({ loadingState: 'isFailed' });
      }
    },

    VerifyUserEvent: () => this.services.kyc.verifyClient(),

    EditProfileEvent: () =>
      busy.during(async () => {
        const { client, openWebPage } = this.services;
        const url = await findWebPage(client, 'portal', 'personal-info');
        if (!this.isDisposed) openWebPage(url);
      }),

    LogOutEvent: () => busy.during(() => this.services.session.signOut(), 'app'),

    DeleteAccountEvent: async () => {
      const { users, navigation } = this.services;
      // If this is unknown, the user is only asked again.
      const isRequested = await users.isDeletionRequested().catch((error: unknown) => {
        this.log.exception('Failed to check if account deletion already requested', error, 'ProfileDetailsInteractor');
        return false;
      });
      if (this.isDisposed) return;
      if (isRequested) void navigation.push(routes.profileDeleted.location(), { isRequested: true });
      else void navigation.push(routes.deleteProfile.location());
    },
  };
}
