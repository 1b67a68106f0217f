import { BehaviorSubject } from 'rxjs';

/** Number of running tasks that cover the page, and that cover the whole app. */
interface BusyLayers {
  readonly page: number;
  readonly app: number;
}

const layers = new BehaviorSubject<BusyLayers>({ page: 0, app: 0 });
/** The page that a task covers, until the user leaves it. */
let page = new AbortController();

/** Covers the page or the app while work is running. Reference-counted: the overlay stays until the last task ends. */
export const busy = {
  layers,

  /** Aborted when the user leaves the current page: what was about to open there must not cover the next one. */
  get pageLeft(): AbortSignal {
    return page.signal;
  },

  /** Returns a function that ends the task. Calling it again has no effect. */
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

  /** Tasks of the previous page must not cover the next one. */
  leavePage(): void {
    page.abort();
    page = new AbortController();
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
