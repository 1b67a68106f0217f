import { moveNames } from '../model/quotes/quoteBook';
import { priceText } from './priceText';

/** Characters that fit into a cell on narrow phones. */
const usualLength = 9;

/** Writes prices into a cell without rendering. Only changed parts touch the DOM. */
export class PriceCell {
  readonly #element: HTMLElement;
  readonly #start = document.createTextNode('');
  readonly #end = document.createTextNode('');
  readonly #digits: number;
  #price: string | undefined = '';
  #move: -1 | 0 | 1 = 0;

  constructor(element: HTMLElement, digits: number) {
    this.#element = element;
    this.#digits = digits;
    const tail = document.createElement('b');
    tail.append(this.#end);
    element.replaceChildren(this.#start, tail);
  }

  write(price: string | undefined, move: -1 | 0 | 1): void {
    if (price !== this.#price) {
      this.#price = price;
      const [start, end] = price === undefined ? ['', '–'] : priceText(price, this.#digits);
      if (this.#start.data !== start) this.#start.data = start;
      if (this.#end.data !== end) this.#end.data = end;
      const isLong = start.length + end.length > usualLength;
      if (isLong !== this.#element.hasAttribute('data-long')) this.#element.toggleAttribute('data-long', isLong);
    }
    // The direction stays until the price moves the other way.
    if (move !== 0 && move !== this.#move) {
      this.#move = move;
      this.#element.dataset.move = moveNames[move];
    }
  }
}
