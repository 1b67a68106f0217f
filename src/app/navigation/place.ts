/** State of a page when it was left: scroll positions, and the row that was pressed. */
export interface Place {
  readonly scrolled: readonly (readonly [list: string, top: number])[];
  readonly row?: Row | undefined;
}

interface Row {
  readonly list: string;
  /** Identifies the row by its first text and its index among equal ones, because prices and times in it change. */
  readonly text: string;
  readonly index: number;
  /** Distance from the top of the list. */
  readonly top: number;
}

const attribute = 'data-scroll-restoration-id';
const nameOf = (list: Element): string => list.getAttribute(attribute) ?? '';
const listNamed = (name: string): Element | null => document.querySelector(`[${attribute}="${CSS.escape(name)}"]`);

const rowsOf = (list: Element): readonly HTMLElement[] => [...list.querySelectorAll<HTMLElement>('button, a')];

function textOf(row: Element): string {
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  return row.getAttribute('aria-label') ?? texts.nextNode()?.textContent ?? '';
}

const distance = (row: Element, list: Element): number => row.getBoundingClientRect().top - list.getBoundingClientRect().top;

function rowOf(pressed: Element | undefined): Row | undefined {
  const row = pressed?.closest<HTMLElement>('button, a');
  const list = row?.closest(`[${attribute}]`);
  if (!row || !list) return undefined;
  const text = textOf(row);
  const alike = rowsOf(list).filter((each) => textOf(each) === text);
  return { list: nameOf(list), text, index: alike.indexOf(row), top: distance(row, list) };
}

/** Call it before the page is removed. */
export const presentPlace = (pressed: Element | undefined): Place => ({
  scrolled: [...document.querySelectorAll(`[${attribute}]`)]
    .filter(({ scrollTop }) => scrollTop > 0)
    .map((list) => [nameOf(list), list.scrollTop]),
  row: rowOf(pressed),
});

function scrollTo([name, top]: readonly [string, number]): boolean {
  const list = listNamed(name);
  if (!list) return false;
  if (Math.abs(list.scrollTop - top) > 1) list.scrollTop = top;
  return Math.abs(list.scrollTop - top) <= 1;
}

/** Not if the user has started something else. */
function takeFocus(row: HTMLElement): void {
  if (!document.activeElement || /^(BODY|H1)$/.test(document.activeElement.tagName)) row.focus({ preventScroll: true });
}

interface FoundRow {
  readonly row: HTMLElement;
  /** It is where it was. */
  readonly isThere: boolean;
}

function findRow({ list: name, text, index, top }: Row): FoundRow | undefined {
  const list = listNamed(name);
  const row = list && rowsOf(list).filter((each) => textOf(each) === text)[index];
  if (!row) return undefined;
  list.scrollTop += distance(row, list) - top;
  return { row, isThere: Math.abs(distance(row, list) - top) <= 1 };
}

const longest = 5000;
/** Milliseconds. WebKit never paints a row with `content-visibility` that gets the focus in its first frames. */
const paintTime = 100;
const touches = ['pointerdown', 'wheel'] as const;

/** Restores the position as soon as enough of the page is loaded, unless the user scrolls first. */
export function returnTo({ scrolled, row }: Place): () => void {
  const end = performance.now() + longest;
  let frame = 0;
  let painting: ReturnType<typeof setTimeout>;
  let found: FoundRow | undefined;
  const stop = (): void => {
    cancelAnimationFrame(frame);
    clearTimeout(painting);
    for (const type of touches) removeEventListener(type, stop, { capture: true });
    removeEventListener('keydown', finish, { capture: true });
  };
  /** Also for a row that cannot reach its place, because the list is shorter now: the keyboard continues from there. */
  const finish = (): void => {
    stop();
    if (found) takeFocus(found.row);
  };
  const look = (): void => {
    const isScrolled = scrolled.map(scrollTo).every(Boolean);
    found = row && findRow(row);
    const isDone = row ? found?.isThere : isScrolled;
    if (!isDone && performance.now() < end) frame = requestAnimationFrame(look);
    else painting = setTimeout(finish, paintTime);
  };
  for (const type of touches) addEventListener(type, stop, { capture: true });
  addEventListener('keydown', finish, { capture: true });
  look();
  return stop;
}
