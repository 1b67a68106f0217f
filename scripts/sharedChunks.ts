import { dirname } from 'node:path';
import { normalizePath } from 'vite';

interface Graph {
  getModuleInfo(id: string): { readonly importedIds: readonly string[] } | null;
}

const source = `${normalizePath(dirname(import.meta.dirname))}/src/`;
const firstSeen = ['main.tsx', 'app/entrance/StartPage.tsx'].map((path) => source + path);

/** What several pages share comes in two parts in place of many small files: each file is a wait on a slow network. */
const parts: readonly (readonly [name: string, folders: RegExp])[] = [
  ['forms', /^(design|session|l10n)\//],
  ['trading', /^(trading|accounts)\//],
];

let start: Set<string> | undefined;

/** What the first pages need in any case. */
function startModules(graph: Graph): Set<string> {
  const found = new Set<string>();
  const waiting = [...firstSeen];
  for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
    if (found.has(id)) continue;
    found.add(id);
    waiting.push(...(graph.getModuleInfo(id)?.importedIds ?? []));
  }
  return found;
}

const isStart = (id: string, graph: Graph): boolean => {
  start ??= startModules(graph);
  return start.has(id);
};

/** In this order: a module goes where it fits first. */
export const sharedChunks = [
  { debugName: 'start', name: (id: string, graph: Graph) => (isStart(id, graph) ? 'start' : null) },
  {
    debugName: 'shared',
    minShareCount: 2,
    name: (id: string, graph: Graph) => {
      if (!id.startsWith(source) || isStart(id, graph)) return null;
      return parts.find(([, folders]) => folders.test(id.slice(source.length)))?.[0] ?? null;
    },
  },
];
