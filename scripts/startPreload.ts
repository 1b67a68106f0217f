import type { Plugin } from 'vite';

/** Preloads the app's main script and style from the page, so that they load in parallel with the first small ones. */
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
          ...[start.fileName, ...start.imports].filter((file) => !page.includes(file)).map((file) => link(file, { rel: 'modulepreload' })),
          ...[...(start.viteMetadata?.importedCss ?? [])].map((file) => link(file, { rel: 'preload', as: 'style' })),
        ];
      },
    },
  };
}
