import { fileURLToPath } from 'node:url';

interface Graph {
  getModuleInfo(id: string): { readonly importedIds: readonly string[] } | null;
}

const firstSeen = ['../src/main.tsx', '../src/app/StartPage.tsx'].map((path) => fileURLToPath(new URL(path, import.meta.url)));

/** What several pages share comes in two parts in place of many small files: each file is a wait on a slow network. */
const parts: readonly (readonly [name: string, folders: RegExp])[] = [
  ['forms', /\/src\/(design|session|l10n)\//],
  ['trading', /\/src\/(trading|accounts)\//],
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
    name: (id: string, graph: Graph) => (isStart(id, graph) ? null : (parts.find(([, folders]) => folders.test(id))?.[0] ?? null)),
  },
];
