/** A list's element, or the window where the whole page scrolls. */
export type ListElement = Element | Window;

const isWindow = (list: ListElement): list is Window => "document" in list;

const canScroll = (element: Element): boolean =>
  /auto|scroll|overlay/.test(getComputedStyle(element).overflowY);

export const isSticky = (element: Element): boolean => getComputedStyle(element).position === "sticky";

/** What a heading that sticks to the top leaves free for the headings of larger groups, which stick over it. */
export const roomAbove = (heading: Element): number =>
  isSticky(heading) ? Number.parseFloat(getComputedStyle(heading).top) || 0 : 0;

/** So near to the end of a list its reader is at the end. In pixels. */
export const NEAR = 40;

/** What moves the list: its own element, one around it, or the window. Distances are pixels on the screen. */
export class Scroller {
  readonly #element: Element;
  readonly #events: EventTarget;

  constructor(list: ListElement) {
    const page = document.scrollingElement ?? document.documentElement;
    let element: Element | null = isWindow(list) ? page : list;
    while (element && element !== page && element !== document.body && !canScroll(element))
      element = element.parentElement;
    const isPage = !element || element === page || element === document.body;
    this.#element = !element || isPage ? page : element;
    this.#events = isPage ? window : this.#element;
  }

  isSame(other: Scroller | undefined): boolean {
    return other !== undefined && other.#element === this.#element;
  }

  onScroll(listener: (event: Event) => void): () => void {
    this.#events.addEventListener("scroll", listener, { passive: true });
    return () => this.#events.removeEventListener("scroll", listener);
  }

  /** The edges of what is seen of the list. */
  get view(): Readonly<{ top: number; bottom: number }> {
    if (this.#events === window) return { top: 0, bottom: window.innerHeight };
    const { top } = this.#element.getBoundingClientRect();
    const start = top + this.#element.clientTop;
    return { top: start, bottom: start + this.#element.clientHeight };
  }

  /** How far it is scrolled from its beginning. */
  get position(): number {
    return this.#element.scrollTop;
  }

  /** The last position to which it can be scrolled. */
  get end(): number {
    return this.#element.scrollHeight - this.#element.clientHeight;
  }

  moveTo(position: number): void {
    this.#element.scrollTop = position;
  }

  moveBy(distance: number): void {
    if (distance !== 0) this.#element.scrollTop += distance;
  }

  /** How far from the beginning an element begins. */
  offsetOf(element: Element): number {
    return element.getBoundingClientRect().top - this.view.top + this.position;
  }

  /** A list that is drawn from its end counts backwards from 0. */
  get #isReversed(): boolean {
    return getComputedStyle(this.#element).flexDirection === "column-reverse";
  }

  /** Whether the reader follows a list at the end from which it is drawn. */
  get isFollowing(): boolean {
    return this.#isReversed && Math.abs(this.position) < NEAR;
  }

  /** Whether there is nothing more to scroll to in the direction of an element that is in view. */
  isAtEndBy(element: Element): boolean {
    const { top, bottom } = this.view;
    const before = this.position;
    const isBelow = element.getBoundingClientRect().top - top > (bottom - top) / 2;
    const { scrollHeight, clientHeight } = this.#element;
    const room = scrollHeight - clientHeight;
    if (room <= 1) return true;
    const fromTop = this.#isReversed ? before + room : before;
    return isBelow ? room - fromTop <= 1 : fromTop <= 1;
  }
}
