import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import type { ThemeChoice } from './deviceSettings';
import { ThemeSetting } from './themeSetting';

class Device extends EventTarget {
  matches: boolean;
  constructor(isDark: boolean) {
    super();
    this.matches = isDark;
  }
  turn(isDark: boolean): void {
    this.matches = isDark;
    this.dispatchEvent(new Event('change'));
  }
}

function start(chosen: ThemeChoice | undefined, isDark: boolean) {
  const theme = new BehaviorSubject(chosen);
  const device = new Device(isDark);
  const changeTheme = async (choice: ThemeChoice): Promise<void> => theme.next(choice);
  return { device, theme, holder: new ThemeSetting({ theme, changeTheme }, device) };
}

it('follows the device until the user chooses', async () => {
  const { device, holder } = start(undefined, true);
  const seen: string[] = [];
  holder.theme.subscribe((theme) => seen.push(theme));
  device.turn(false);
  await holder.choose('light');
  device.turn(true);
  expect(seen).toEqual(['dark', 'light']);
});

it('starts with the stored choice, and applies the one from the broker', () => {
  const { holder, theme } = start('light', true);
  expect(holder.theme.value).toBe('light');
  theme.next('dark');
  expect(holder.theme.value).toBe('dark');
});
