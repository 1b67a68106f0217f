import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { DeviceSettings } from './deviceSettings';
import { showTheme } from './showTheme';
import { ThemeHolder } from './themeChoice';

export function registerBase(container: Container): void {
  container.asyncSingleton(ThemeHolder, async () => {
    const settings = container.get(DeviceSettings);
    await settings.ready;
    const holder = new ThemeHolder(settings, matchMedia('(prefers-color-scheme: dark)'), container.get(Loggers).get('serviceTheme'));
    holder.theme.subscribe(showTheme);
    return holder;
  });
}
