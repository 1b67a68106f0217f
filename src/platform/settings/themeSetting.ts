import { BehaviorSubject, type Subscription } from 'rxjs';
import type { DeviceSettings, ThemeChoice } from './deviceSettings';

/** The browser's answer to "does this device prefer dark". */
type DevicePreference = Pick<MediaQueryList, 'matches' | 'addEventListener' | 'removeEventListener'>;

/** Light or dark: as the user chose, and as the device does until then. */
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

  /** Takes effect at once. */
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
