import { BehaviorSubject, type Subscription } from 'rxjs';
import type { Logger } from '../../core/logger';
import type { DeviceSettings, ThemeChoice } from './deviceSettings';

/** The browser's answer to "does this device prefer dark". */
type DevicePreference = Pick<MediaQueryList, 'matches' | 'addEventListener' | 'removeEventListener'>;

/** Light or dark: as the user chose, and as the device does until then. */
export class ThemeSetting {
  readonly theme: BehaviorSubject<ThemeChoice>;
  readonly #settings: Pick<DeviceSettings, 'theme' | 'changeTheme'>;
  readonly #prefersDark: DevicePreference;
  readonly #log: Logger;
  readonly #subscription: Subscription;

  constructor(settings: Pick<DeviceSettings, 'theme' | 'changeTheme'>, prefersDark: DevicePreference, log: Logger) {
    this.#settings = settings;
    this.#prefersDark = prefersDark;
    this.#log = log;
    this.theme = new BehaviorSubject(this.#wanted());
    this.#subscription = settings.theme.subscribe(this.#follow);
    prefersDark.addEventListener('change', this.#follow);
  }

  /** Takes effect at once; a choice that cannot be kept lasts until the app is closed. */
  async choose(theme: ThemeChoice): Promise<void> {
    await this.#settings.changeTheme(theme).catch((error: unknown) => this.#log.exception('The theme cannot be kept', error, 'ThemeBloc'));
  }

  dispose(): void {
    this.#subscription.unsubscribe();
    this.#prefersDark.removeEventListener('change', this.#follow);
  }

  #wanted(): ThemeChoice {
    return this.#settings.theme.value ?? (this.#prefersDark.matches ? 'dark' : 'light');
  }

  readonly #follow = (): void => {
    const theme = this.#wanted();
    if (theme !== this.theme.value) this.theme.next(theme);
  };
}
