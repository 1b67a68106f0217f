import type { Plugin } from 'vite';

/** Warns when the build lacks the site of its brand. */
export function missingSettings(): Plugin {
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved({ env, logger }) {
      const site = process.env.APPLICATION_TYPE === '2' ? 'VITE_TEXT_secondSiteHost' : 'VITE_TEXT_siteHost';
      if (!env[site]) logger.warn(`${site} is not set: the link to the terms has no address of its own.`);
    },
  };
}
