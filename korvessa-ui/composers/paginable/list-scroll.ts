import {
  COMPONENT_TYPES,
  COMPONENT_TYPES_VALUES,
  type Direction,
  DIRECTION_TYPES,
} from "korvessa-ui/composers/paginable/constants";
import { type ElementRefs, ROOT } from "korvessa-ui/composers/paginable/element-refs";
import { isSticky, roomAbove, Scroller } from "korvessa-ui/composers/paginable/scroller";
import { maxBy, minBy, sortBy } from "korvessa-vendor/lodash";

type Position = "above" | "inside" | "below";

/** Some elements that are in view, and where. */
export type Place = readonly Readonly<{ element: Element; top: number }>[];

export type SeenElement = Readonly<{ type: string; name: string; itemId: string | undefined }>;

type Hearer = Readonly<{
  /** The end of what is shown is in view, be it that the reader has scrolled there. */
  onLoader: (direction: Direction, name: string, isByScrolling: boolean) => void;
  onScroll: () => void;
}>;

const LOADERS = [
  [COMPONENT_TYPES.LOADER_TOP, DIRECTION_TYPES.TOP],
  [COMPONENT_TYPES.LOADER_BOTTOM, DIRECTION_TYPES.BOTTOM],
] as const;

/** So many elements tell where the reader is, even when some of them go. */
const MARKS = 5;

const PARTS = new Set<string>(COMPONENT_TYPES_VALUES);
const isHeading = (type: string): boolean => type === COMPONENT_TYPES.HEADING || !PARTS.has(type);

/** Follows the scrolling of a list, and keeps what is in view in its place when something is added or goes above. */
export class ListScroll {
  #scroller: Scroller | undefined;
  #stop: () => void = () => {};
  readonly #positions = new WeakMap<Element, Position>();
  #hasOpened = false;

  constructor(
    readonly refs: ElementRefs,
    /** The list is drawn from its end: its first loader stands below. */
    readonly isReversed: boolean,
    readonly hearer: Hearer,
  ) {}

  /** Nothing before the list is on the page. */
  get scroller(): Scroller | undefined {
    return this.#scroller;
  }

  /** To be called when the list has been drawn. */
  update(): void {
    const list = this.refs.get(COMPONENT_TYPES.LIST)?.current;
    const scroller = list ? new Scroller(list) : undefined;
    if (!scroller || !scroller.isSame(this.#scroller)) {
      this.#stop();
      this.#scroller = scroller;
      this.#stop = scroller?.onScroll(this.#onScroll) ?? (() => {});
    }
    for (const { element } of this.#loaders()) this.#positions.set(element, this.#positionOf(element));
  }

  /** The list may come back: a page is hidden while a part of it is fetched. */
  end(): void {
    this.#stop();
    this.#scroller = undefined;
  }

  *#loaders() {
    for (const [type, direction] of LOADERS)
      for (const { element, name } of this.refs.present(type)) yield { element, name, direction };
  }

  #positionOf(element: Element): Position {
    const view = this.#scroller?.view ?? { top: 0, bottom: 0 };
    const { top, bottom } = element.getBoundingClientRect();
    if (bottom < view.top) return "above";
    return top > view.bottom ? "below" : "inside";
  }

  readonly #onScroll = (): void => {
    for (const { element, name, direction } of this.#loaders()) {
      const outside = this.#outsideOf(direction);
      const previous = this.#positions.get(element);
      const current = this.#positionOf(element);
      this.#positions.set(element, current);
      // Who scrolls fast passes a loader without stopping there.
      if (previous === outside && current !== outside) this.hearer.onLoader(direction, name, true);
    }
    this.loadAhead();
    this.hearer.onScroll();
  };

  /** Where a loader of this direction stands before the reader comes to it. */
  #outsideOf(direction: Direction): Position {
    return (direction === DIRECTION_TYPES.TOP) !== this.isReversed ? "above" : "below";
  }

  /**
   * No scrolling brings a loader into view that the reader has behind them already, as when they come back to their
   * place, or that stands where there is nothing more to scroll.
   */
  loadAhead(): void {
    for (const { element, name, direction } of this.#loaders()) {
      if (this.#positionOf(element) === this.#outsideOf(direction)) continue;
      if (name !== ROOT || this.#scroller?.isAtEndBy(element)) this.hearer.onLoader(direction, name, false);
    }
  }

  /** What is in view now and is to stay there: nothing for a reader who follows what comes. */
  get place(): Place {
    if (this.#scroller?.isFollowing) return [];
    const found = [];
    for (const { element } of this.refs.present(COMPONENT_TYPES.ITEM))
      if (this.#positionOf(element) === "inside")
        found.push({ element, top: element.getBoundingClientRect().top });
    // An item that came later is among the last ones here, wherever it stands in the list.
    return sortBy(found, "top").slice(0, MARKS);
  }

  /**
   * A list that opens in its middle begins with the heading of its first items. The loader and the headings of larger
   * groups over it are out of view from the beginning, or stick there, so that nothing moves when earlier items take
   * their place.
   */
  open(): void {
    const placesOf = (types: readonly string[]) =>
      types.flatMap((type) =>
        Array.from(this.refs.present(type), ({ element }) => ({
          element,
          top: element.getBoundingClientRect().top,
        })),
      );
    const item = minBy(placesOf([COMPONENT_TYPES.ITEM]), "top");
    if (this.#hasOpened || !this.#scroller || !item) return;
    this.#hasOpened = true;
    const isInMiddle = placesOf([COMPONENT_TYPES.LOADER_TOP]).some(({ top }) => top < item.top);
    if (!isInMiddle || this.isReversed || this.#scroller.position > 0) return;
    const headings = placesOf(Object.keys(this.refs.all).filter(isHeading));
    const first =
      maxBy(
        headings.filter(({ top }) => top < item.top),
        "top",
      ) ?? item;
    const start = this.#scroller.view.top + roomAbove(first.element);
    this.#scroller.moveBy(Math.max(0, first.top - start));
  }

  /**
   * Brings what was in view back to where it was. Where its first item has gone, the next one takes that place: what stood
   * above stays out of view. When nothing of it is left, the list begins anew.
   */
  restore(place: Place): void {
    const mark = place.find(({ element }) => element.isConnected);
    const [first] = place;
    if (!mark || !first) {
      if (first) this.#showBeginning();
      return;
    }
    // The others of its row stay where they are.
    const hasGone = mark.top > first.top && !this.isReversed;
    const top = hasGone ? Math.max(first.top, this.#start) : mark.top;
    this.#scroller?.moveBy(mark.element.getBoundingClientRect().top - top);
  }

  /** Where the first item begins that nothing covers: below the headings that stick over it. */
  get #start(): number {
    const { top } = this.#scroller?.view ?? { top: 0 };
    const bottoms = Object.keys(this.refs.all)
      .filter(isHeading)
      .flatMap((type) => Array.from(this.refs.present(type), ({ element }) => element))
      .filter(
        (heading) => isSticky(heading) && heading.getBoundingClientRect().top <= top + roomAbove(heading),
      )
      .map((heading) => heading.getBoundingClientRect().bottom);
    return Math.max(top, ...bottoms);
  }

  #showBeginning(): void {
    const tops = Array.from(
      this.refs.present(COMPONENT_TYPES.ITEM),
      ({ element }) => element.getBoundingClientRect().top,
    );
    const distance = Math.min(...tops) - (this.#scroller?.view.top ?? 0);
    if (distance < 0 && !this.isReversed) this.#scroller?.moveBy(distance);
  }

  /** The first element of these types that is not above the view. What sticks to its top says nothing of the place. */
  first(types: readonly string[], topOffset = 0): SeenElement | undefined {
    const start = (this.#scroller?.view.top ?? 0) + topOffset;
    let first: (SeenElement & Readonly<{ top: number }>) | undefined;
    for (const type of types)
      for (const { name, element, itemId } of this.refs.present(type)) {
        const { top, bottom } = element.getBoundingClientRect();
        if (bottom > start && (!first || top < first.top) && !isSticky(element))
          first = { type, name, itemId, top };
      }
    return first;
  }
}
