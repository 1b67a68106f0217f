import { BehaviorSubject } from 'rxjs';

/** How much work covers the present page, and how much the whole app. */
interface BusyLayers {
  readonly page: number;
  readonly app: number;
}

const layers = new BehaviorSubject<BusyLayers>({ page: 0, app: 0 });

/** Covers the page or the app while work is running. Works are counted, so that the first to end does not uncover the others. */
export const busy = {
  layers,

  /** The returned function ends it; calling it again changes nothing. */
  start(layer: keyof BusyLayers = 'page'): () => void {
    let isRunning = true;
    layers.next({ ...layers.value, [layer]: layers.value[layer] + 1 });
    return () => {
      if (!isRunning) return;
      isRunning = false;
      layers.next({ ...layers.value, [layer]: layers.value[layer] - 1 });
    };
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
