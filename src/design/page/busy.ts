import { BehaviorSubject } from 'rxjs';

/** How much work covers the present page, and how much the whole app. */
interface BusyLayers {
  readonly page: number;
  readonly app: number;
}

const layers = new BehaviorSubject<BusyLayers>({ page: 0, app: 0 });
/** Which page it is that work covers; the next one has another number. */
let page = 0;

/** Covers the page or the app while work is running. Works are counted, so that the first to end does not uncover the others. */
export const busy = {
  layers,

  /** The returned function ends it; calling it again changes nothing. */
  start(layer: keyof BusyLayers = 'page'): () => void {
    let isRunning = true;
    const covered = page;
    layers.next({ ...layers.value, [layer]: layers.value[layer] + 1 });
    return () => {
      if (!isRunning) return;
      isRunning = false;
      if (layer === 'page' && covered !== page) return;
      layers.next({ ...layers.value, [layer]: layers.value[layer] - 1 });
    };
  },

  /** What still runs for the page that is left covers no other one. */
  leavePage(): void {
    page++;
    if (layers.value.page > 0) layers.next({ ...layers.value, page: 0 });
  },

  async during<Result>(work: () => Promise<Result>, layer: keyof BusyLayers = 'page'): Promise<Result> {
    const end = busy.start(layer);
    try {
      return await work();
    } finally {
      end();
    }
  },
};
