import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { installOnDebian } from './debian.mjs';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'chrome.exe', 'msedge.exe'];
const { env } = process;
/** Where macOS and Windows install browsers outside of the PATH. */
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ...[env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].flatMap((folder) =>
    folder ? ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].map((path) => join(folder, path)) : [],
  ),
];

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

const onPath = () =>
  (env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .concat(usual)
    .find(isProgram);

/**
 * Returns the Chromium for the browser tests: from CHROMIUM_PATH, from the PATH, or installed where that is possible.
 * Otherwise explains what to do.
 */
export function findChromium() {
  const named = env.CHROMIUM_PATH;
  if (named) {
    if (isProgram(named)) return named;
    console.error(`CHROMIUM_PATH names no program: ${named}`);
    return undefined;
  }
  const found = onPath();
  if (found) return found;
  installOnDebian('Chromium', 'chromium');
  const installed = onPath();
  if (installed) return installed;
  console.error('The journeys need Chromium or Chrome: install it, or name the program in CHROMIUM_PATH.');
  return undefined;
}
