import type { Plugin } from 'vite';

interface Graph {
  getModuleInfo(id: string): { readonly importedIds: readonly string[] } | null;
}

let root = '';

/** Vite names files as the disk does. This script's own path is what somebody has typed, on Windows perhaps in another case. */
export const projectRoot: Plugin = {
  name: 'project-root',
  configResolved(config) {
    root = `${config.root}/`;
  },
};

/** Combines modules shared by several pages into a few chunks, because every file costs a round trip on a slow network. */
const parts: readonly (readonly [name: string, folders: RegExp])[] = [
  ['joining', /^src\/session\/registration\//],
  ['forms', /^(src\/(design|session|l10n|core)|node_modules\/big\.js)\//],
  ['trading', /^src\/(trading|accounts)\//],
];

/** Returns whether one of these files always needs a module. */
function needed(...files: readonly string[]): (id: string, graph: Graph) => boolean {
  let found: Set<string> | undefined;
  return (id, graph) => {
    if (!found) {
      found = new Set();
      const waiting = files.map((file) => `${root}src/${file}`);
      for (let next = waiting.pop(); next !== undefined; next = waiting.pop()) {
        if (found.has(next)) continue;
        found.add(next);
        waiting.push(...(graph.getModuleInfo(next)?.importedIds ?? []));
      }
    }
    return found.has(id);
  };
}

const isFirst = needed('main.ts');
/** Pages that may follow right after the start, such as the one for updates, need no further request. */
const isStart = needed('app/open.tsx', 'app/entrance/SplashPage.tsx', 'app/entrance/StartPage.tsx', 'design/page/ResultScreen.tsx');

/** In this order: a module belongs to the first group that matches. */
export const sharedChunks = [
  { debugName: 'first', name: (id: string, graph: Graph) => (isFirst(id, graph) ? 'first' : null) },
  { debugName: 'start', name: (id: string, graph: Graph) => (isStart(id, graph) ? 'start' : null) },
  {
    debugName: 'shared',
    minShareCount: 2,
    name: (id: string, graph: Graph) => {
      if (!id.startsWith(root) || isFirst(id, graph) || isStart(id, graph)) return null;
      return parts.find(([, folders]) => folders.test(id.slice(root.length)))?.[0] ?? null;
    },
  },
];
