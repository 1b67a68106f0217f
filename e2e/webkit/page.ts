import { setTimeout as pause } from 'node:timers/promises';
import { vi } from 'vitest';
import { findControl } from './findControl';

/** How the protocol marks an element. */
const elementKey = 'element-6066-11e4-a52e-4f735466cecf';

interface Reference {
  readonly [elementKey]: string;
}

/** Runs in the page. */
function middleOf(control: Element): readonly [number, number] {
  const { x, y, width, height } = control.getBoundingClientRect();
  return [x + width / 2, y + height / 2];
}

async function send<T>(method: string, url: string, body?: object): Promise<T> {
  const response = await fetch(url, { method, ...(body && { body: JSON.stringify(body) }) });
  const { value } = (await response.json()) as { value: { error?: string; message?: string } | null };
  if (value?.error) throw new Error(`${value.error}: ${value.message}`);
  return value as T;
}

/** A page in WebKit, controlled by the WebDriver protocol. Waits for controls and texts like the other browser tests. */
export class WebKitPage {
  readonly #session: string;
  /** Middle of the control that was pressed last. */
  #pressed: readonly [number, number] = [0, 0];

  private constructor(session: string) {
    this.#session = session;
  }

  static async open(driver: string): Promise<WebKitPage> {
    const { sessionId } = await send<{ sessionId: string }>('POST', `${driver}/session`, { capabilities: {} });
    const page = new WebKitPage(`${driver}/session/${sessionId}`);
    await page.#call('POST', '/window/rect', { width: 375, height: 812 });
    return page;
  }

  readonly goto = (url: string) => this.#call('POST', '/url', { url });
  readonly reload = () => this.#call('POST', '/refresh', {});
  readonly goBack = () => this.#call('POST', '/back', {});

  /** The protocol's own text of an element lacks some that can be seen. */
  text(): Promise<string> {
    return this.#run('document.body.innerText');
  }

  async see(text: string): Promise<void> {
    await this.#until(text, async () => (await this.text()).includes(text));
  }

  /** Presses the middle of the control once, and fails if something covers it there. */
  async press(name: string | RegExp): Promise<void> {
    const control = await this.#control(name);
    const [x, y] = await this.#run<[number, number]>(`(${middleOf})(arguments[0])`, { [elementKey]: control });
    const [lastX, lastY] = this.#pressed;
    // The app takes a quick press in the same place for the second half of a double tap.
    if (Math.hypot(x - lastX, y - lastY) < 40) await pause(1000);
    this.#pressed = [x, y];
    await this.#call('POST', `/element/${control}/click`, {});
  }

  async type(name: string | RegExp, text: string): Promise<void> {
    await this.#call('POST', `/element/${await this.#control(name)}/value`, { text });
  }

  /** Chooses a file in the last file field of the page, which may be hidden. */
  async choose(path: string): Promise<void> {
    await this.#call('POST', `/element/${await this.#element('(//input[@type="file"])[last()]')}/value`, { text: path });
  }

  async inFrame(act: () => Promise<unknown>): Promise<void> {
    const frame = await this.#element('//iframe');
    // The layer with the frame takes presses only when it has arrived.
    await this.#until('iframe', () =>
      this.#run<boolean>('getComputedStyle(arguments[0]).pointerEvents !== "none"', { [elementKey]: frame }),
    );
    await this.#call('POST', '/frame', { id: { [elementKey]: frame } });
    await act();
    await this.#call('POST', '/frame', { id: null });
  }

  #control(name: string | RegExp): Promise<string> {
    const [wanted, isPattern] = name instanceof RegExp ? [name.source, true] : [name, false];
    return this.#until(
      wanted,
      async () => (await this.#run<Reference | null>(`(${findControl})(...arguments)`, wanted, isPattern))?.[elementKey],
    );
  }

  #element(value: string): Promise<string> {
    return this.#until(value, async () => (await this.#call<Reference>('POST', '/element', { using: 'xpath', value }))[elementKey]);
  }

  #until<T>(wanted: string, look: () => Promise<T>): Promise<NonNullable<T>> {
    return vi.waitFor(
      async () => {
        const found = await look();
        if (!found) throw new Error(`The page does not show: ${wanted}`);
        return found;
      },
      // Long enough for busy machines: only what never happens is a failure.
      { timeout: 45_000, interval: 30 },
    );
  }

  #run<T>(script: string, ...args: readonly unknown[]): Promise<T> {
    return this.#call('POST', '/execute/sync', { script: `return ${script}`, args });
  }

  #call<T = null>(method: string, path: string, body?: object): Promise<T> {
    return send(method, this.#session + path, body);
  }
}
