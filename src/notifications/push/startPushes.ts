import { fetchOutside } from '../../backend/http/fetchOutside';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { OutsideLinksKey } from '../../core/routing/navigation';
import { brand } from '../../l10n/brand';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { DeviceSettings } from '../../platform/settings/deviceSettings';
import { SettingsSync } from '../../platform/settings/settingsSync';
import { systemNotifications } from '../../platform/systemNotifications';
import { AuthService } from '../../session/model/authService';
import { PushGateway } from './pushGateway';
import { PushService } from './pushService';
import { PushStream } from './pushStream';
import { choosePushTransport, firebase, pushy } from './pushTransport';
import { WebPush } from './webPush';

/** Undefined if push messages are disabled in this build or by the broker. */
export async function startPushes(container: Container): Promise<PushService | undefined> {
  const configuration = container.get(RemoteConfiguration);
  const settings = container.get(DeviceSettings);
  const address = container.get(AppConfiguration).service('push');
  await Promise.all([configuration.ready, settings.ready, container.get(AuthService).ready]);
  if (!address || !configuration.bool('has_to_register_for_pushes')) return undefined;

  const gateway = new PushGateway(address, fetchOutside);
  const transports = { Pushy: pushy, Firebase: firebase };
  const transport = transports[choosePushTransport(brand, configuration.text('push_service_transport'))](gateway);
  const log = container.get(Loggers).get('servicePush');
  const links = container.get(OutsideLinksKey);
  const pushes = new PushService({
    transport,
    streamOf: (token) => gateway.streamOf(token),
    stream: new PushStream(),
    webPush: new WebPush({ gateway, transport: transport.name, permission: systemNotifications.answer, settings, log }),
    phone: systemNotifications,
    settings: {
      isPushEnabled$: settings.isPushEnabled$,
      serialNumber: () => settings.serialNumber(),
      keepPushToken: (...token) => container.get(SettingsSync).keepPushToken(...token),
    },
    session: container.get(AuthService),
    openLink: links.open,
    log,
  });
  if (links.openedMessage !== undefined) pushes.open({ id: links.openedMessage, link: undefined });
  systemNotifications.opened.subscribe((message) => pushes.open(message));
  return pushes;
}
