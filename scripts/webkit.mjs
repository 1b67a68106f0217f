import { spawnSync } from 'node:child_process';
import { installOnDebian } from './debian.mjs';

const areThere = () => ['WebKitWebDriver', 'Xvfb', 'setpriv'].every((name) => !spawnSync(name, ['--help'], { stdio: 'ignore' }).error);

/** Whether the journeys in WebKit can run. Installs what they need where that is possible. */
export function findWebKit() {
  if (!areThere()) installOnDebian('WebKit', 'webkit2gtk-driver', 'xvfb');
  return areThere();
}

export const withoutWebKit = 'WebKit journeys: not run. They need Linux with WebKitWebDriver and Xvfb.';
