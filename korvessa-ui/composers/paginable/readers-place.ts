import { COMPONENT_TYPES, SCROLL_DELAY } from "korvessa-ui/composers/paginable/constants";
import type { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import type { ListScroll, SeenElement } from "korvessa-ui/composers/paginable/list-scroll";
import type { GivenList } from "korvessa-ui/composers/paginable/seen-list";
import type { KeptPlace, ScrollRecord } from "korvessa-ui/composers/paginable/manager";
import type { Movements } from "korvessa-ui/composers/paginable/movements";
import type { Settings } from "korvessa-ui/composers/paginable/options";
import { type Paging, pageOf } from "korvessa-ui/composers/paginable/paging";
import { READERS_MOVES } from "korvessa-ui/hooks/use-windows-place";
import { debounce } from "korvessa-vendor/lodash";

type Around = Readonly<{
  settings: Settings;
  refs: ElementRefs;
  scroll: ListScroll;
  movements: Movements;
  /** The list as it is now. */
  getList: () => GivenList & Readonly<{ paging: Paging | undefined }>;
}>;

/** Below a place to which somebody comes back: what is drawn a moment later may make the list shorter. In pixels. */
const SPARE = 200;

/** Where the reader has left a list; nothing where no places are kept. */
export const findPlace = (
  { serializeScroll, deserializeScroll }: Settings,
  filterId: string,
): Partial<ScrollRecord> | undefined =>
  (serializeScroll && deserializeScroll && deserializeScroll({ filterId })) || undefined;

/** Keeps where the reader of a list is, and brings them back there. */
export class ReadersPlace {
  readonly #around: Around;
  /** The way back to the reader's place, until it is at its end. */
  #way: AbortController | undefined;
  /** While the code of the next page is fetched, the list is still seen, but the address is that page's. */
  readonly #path = window.location.pathname;
  /** Where the list stood when its place was kept. */
  #keptPosition = 0;
  readonly keepSoon = debounce(() => this.keep(), SCROLL_DELAY);

  constructor(around: Around) {
    this.#around = around;
  }

  get isReturning(): boolean {
    return this.#way?.signal.aborted === false;
  }

  /**
   * Near the end of what is loaded the list is too short to stand where it did, or becomes so when it is drawn to the
   * end. Then it goes on when the next page has come, unless its reader turns to something else meanwhile.
   */
  returnTo({ type = "", name, itemOffset = 0 }: Partial<ScrollRecord>): void {
    this.#way?.abort();
    const way = new AbortController();
    this.#way = way;
    const options = { capture: true, passive: true, signal: way.signal };
    for (const input of READERS_MOVES) document.addEventListener(input, () => way.abort(), options);
    const { refs, scroll, movements, getList } = this.#around;
    movements.move(() => {
      const { scroller } = scroll;
      const element = refs.get(type, { name })?.current;
      if (way.signal.aborted) return true;
      if (!scroller || !(element instanceof Element)) return false;
      const wanted = Math.max(scroller.offsetOf(element) + itemOffset, 0);
      scroller.moveTo(wanted);
      // The count may come later than the items, and a page is open before its items are there.
      const { paging, total } = getList();
      const isThere = scroller.end >= wanted + SPARE || typeof paging?.activeIds[total - 1] === "string";
      if (isThere) way.abort();
      return isThere;
    });
  }

  /** The first element in view by which the place is known. */
  seen(): SeenElement | undefined {
    const { typesToKeepScroll, scrollWaypointConfig } = this.#around.settings;
    return this.#around.scroll.first(typesToKeepScroll, scrollWaypointConfig?.topOffset);
  }

  /** Keeps the place of an item, or the reader's own. */
  keep(place: KeptPlace = {}, ...more: readonly unknown[]): void {
    const { settings, refs, scroll, getList } = this.#around;
    const { scroller } = scroll;
    const { serializeScroll, deserializeScroll } = settings;
    if (!serializeScroll || !deserializeScroll || !scroller) return;
    if (window.location.pathname !== this.#path) return;
    const seen = place.item || place.itemId ? undefined : this.seen();
    const itemId = place.itemId ?? place.item?._id ?? seen?.itemId;
    const type = place.type ?? seen?.type ?? COMPONENT_TYPES.ITEM;
    const name = place.name ?? seen?.name ?? itemId;
    const element = name === undefined ? undefined : refs.get(type, { name })?.current;
    if (!(element instanceof Element) || name === undefined) return;
    this.#keptPosition = scroller.position;
    const { filterId, skip, limit, paging } = getList();
    const page = place.skip ?? (paging && pageOf(paging, itemId, limit)) ?? skip;
    const itemOffset = Math.round(scroller.position - scroller.offsetOf(element));
    serializeScroll({ filterId, skip: page, itemId, itemOffset, name, type }, ...more);
  }

  /** Whoever clicks right after scrolling may leave by that click. */
  keepIfMoved(): void {
    const { scroller } = this.#around.scroll;
    if (!scroller || Math.abs(scroller.position - this.#keptPosition) <= 1) return;
    this.keepSoon.cancel();
    this.keep();
  }

  end(): void {
    this.#way?.abort();
    this.keepSoon.cancel();
  }
}
