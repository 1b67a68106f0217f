import type { Plugin } from 'vite';
import configuration from '../assets/config/app_config.json' with { type: 'json' };

const { apiModel } = configuration;
const hosts = [
  ...apiModel.domains.flatMap(({ value }) => value),
  ...apiModel.value.flatMap((areas) => Object.values(areas).map(({ base }) => base)),
];
/** Of a broker that is not on the app's own origin. */
const brokerOrigins = new Set(hosts.filter((host) => host.startsWith('http')).map((host) => new URL(host).origin));

/**
 * Preloads the app's main script and style from the page, so that they load in parallel with the first small ones, and connects to the
 * broker meanwhile.
 */
export function startPreload(): Plugin {
  return {
    name: 'start-preload',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(page, { bundle = {} }) {
        const start = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'start');
        if (start?.type !== 'chunk') throw new Error('The app has no start');
        const link = (href: string, attrs: Record<string, string>) => ({
          tag: 'link',
          attrs: { ...attrs, crossorigin: true, href: `/${href}` },
          injectTo: 'head' as const,
        });
        return [
          ...[...brokerOrigins].map((origin) => ({
            tag: 'link',
            attrs: { rel: 'preconnect', crossorigin: true, href: origin },
            injectTo: 'head' as const,
          })),
          ...[start.fileName, ...start.imports].filter((file) => !page.includes(file)).map((file) => link(file, { rel: 'modulepreload' })),
          ...[...(start.viteMetadata?.importedCss ?? [])].map((file) => link(file, { rel: 'preload', as: 'style' })),
        ];
      },
    },
  };
}
