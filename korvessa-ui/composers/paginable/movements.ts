import type { ElementName, ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import type { ListScroll } from "korvessa-ui/composers/paginable/list-scroll";
import type { Scroller } from "korvessa-ui/composers/paginable/scroller";

/** Scrolls a list. A movement waits until the list, and what of it is needed, is there; the last one counts. */
export class Movements {
  readonly #refs: ElementRefs;
  readonly #scroll: ListScroll;
  #pending: (() => boolean) | undefined;

  constructor(refs: ElementRefs, scroll: ListScroll) {
    this.#refs = refs;
    this.#scroll = scroll;
  }

  get isPending(): boolean {
    return this.#pending !== undefined;
  }

  /** Answers whether it could be done at once. */
  move(how: () => boolean): boolean {
    const isDone = how();
    this.#pending = isDone ? undefined : how;
    return isDone;
  }

  /** To be called when the list has been drawn. */
  goOn(): void {
    if (this.#pending?.()) this.#pending = undefined;
  }

  toElement(type: string, element?: ElementName): boolean {
    return this.move(() => {
      const found = this.#refs.get(type, element)?.current;
      const { scroller } = this.#scroll;
      if (!(found instanceof Element) || !scroller) return false;
      scroller.moveTo(scroller.offsetOf(found));
      return true;
    });
  }

  toPosition(positionIn: (scroller: Scroller) => number): boolean {
    return this.move(() => {
      const { scroller } = this.#scroll;
      scroller?.moveTo(positionIn(scroller));
      return scroller !== undefined;
    });
  }
}
