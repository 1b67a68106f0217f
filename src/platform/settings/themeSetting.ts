import { BehaviorSubject, type Subscription } from 'rxjs';
import type { DeviceSettings, ThemeChoice } from './deviceSettings';

/** The browser's `prefers-color-scheme` query. */
type DevicePreference = Pick<MediaQueryList, 'matches' | 'addEventListener' | 'removeEventListener'>;

/** The user's theme, or the device's until they choose one. */
export class ThemeSetting {
  readonly theme: BehaviorSubject<ThemeChoice>;
  readonly #settings: Pick<DeviceSettings, 'theme' | 'changeTheme'>;
  readonly #prefersDark: DevicePreference;
  readonly #subscription: Subscription;

  constructor(settings: Pick<DeviceSettings, 'theme' | 'changeTheme'>, prefersDark: DevicePreference) {
    this.#settings = settings;
    this.#prefersDark = prefersDark;
    this.theme = new BehaviorSubject(this.#wanted());
    this.#subscription = settings.theme.subscribe(this.#follow);
    prefersDark.addEventListener('change', this.#follow);
  }

  choose(theme: ThemeChoice): Promise<void> {
    return this.#settings.changeTheme(theme);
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
