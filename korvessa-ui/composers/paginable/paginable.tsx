import { Behaviors } from "korvessa-ui/composers/paginable/behaviors";
import { buildManager } from "korvessa-ui/composers/paginable/build-manager";
import {
  COMPONENT_TYPES,
  COMPONENT_TYPES_VALUES,
  type Direction,
  DIRECTION_TYPES,
  PAGINABLE_MODE,
  SCROLL_DELAY,
} from "korvessa-ui/composers/paginable/constants";
import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import { ElementFactory, type Identified } from "korvessa-ui/composers/paginable/elements";
import { ListScroll, type Place } from "korvessa-ui/composers/paginable/list-scroll";
import type {
  CommonManager,
  KeptPlace,
  Manager,
  ScrollRecord,
} from "korvessa-ui/composers/paginable/manager";
import { Movements } from "korvessa-ui/composers/paginable/movements";
import type { Behavior, ListState, PaginableOptions } from "korvessa-ui/composers/paginable/options";
import { nextSkip, pageOf, type Paging, updatePaging } from "korvessa-ui/composers/paginable/paging";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import { debounce, isEqual, isMatch } from "korvessa-vendor/lodash";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Props = Readonly<Record<string, unknown>>;

type State = Readonly<{
  /** The reader is where they were before, or there was no such place. */
  initialized: boolean;
  filterId: string;
  /** The page that the list has asked for, and the last one whose items have come. */
  asked: number;
  skip: number;
  total: number;
  ids: readonly string[];
  paging: Paging | undefined;
  custom: Props;
}>;

const FIRST: State = {
  initialized: false,
  filterId: "",
  asked: 0,
  skip: 0,
  total: 0,
  ids: [],
  paging: undefined,
  custom: {},
};

/** Below a place to which somebody comes back: what is drawn a moment later may make the list shorter. In pixels. */
const SPARE = 200;

/** By these a reader turns to another place of a list. */
const READERS_MOVES = ["wheel", "touchmove", "keydown", "pointerdown"] as const;

const isIdentified = (item: unknown): item is Identified =>
  typeof item === "object" && item !== null && "_id" in item && typeof item._id === "string";

const numberOf = (value: unknown): number => (typeof value === "number" ? value : 0);

/**
 * Lets a list of many pages grow in both directions as its reader scrolls, or show one page in the place of the other.
 * The view gets the items of the pages that are shown, and a manager with which it draws them.
 */
export function paginable<
  const Total extends string,
  const Custom extends string = never,
  Own extends Readonly<Record<string, Behavior<never>>> = Readonly<Record<never, never>>,
  Needed extends object = object,
>(
  options: PaginableOptions<Total, Custom, Own, Needed>,
): Composer<Readonly<{ PaginableManager: Manager<Custom, Own> }>, ListState<Total> & Needed>;
export function paginable({
  mode = PAGINABLE_MODE.INFINITE,
  getFilterId = ({ filterId }) => (typeof filterId === "string" ? filterId : undefined),
  itemsPropName,
  totalPropName,
  customComponentTypes = [],
  customBehaviors = {},
  onLoadMore,
  onItemEnter,
  serializeScroll,
  deserializeScroll,
  resetScroll,
  typesToKeepScroll = [COMPONENT_TYPES.ITEM],
  scrollWaypointConfig: { topOffset } = {},
  hasListReversed = false,
  maxActiveSkips = 5,
  maxActiveSpan = Infinity,
  loadOnEnter = true,
  innerLoaders = [1 / 2],
}: PaginableOptions<string, string, Readonly<Record<string, Behavior<Props, unknown>>>, Props>) {
  const isFinite = mode === PAGINABLE_MODE.FINITE;
  const keptScroll =
    serializeScroll && deserializeScroll ? { serializeScroll, deserializeScroll } : undefined;

  const read = (props: Props) => {
    const items = props[itemsPropName];
    return {
      filterId: getFilterId(props) ?? "",
      skip: numberOf(props["skip"]),
      limit: numberOf(props["limit"]),
      total: numberOf(props[totalPropName]),
      isLoading: props["isLoading"] === true,
      items: Array.isArray(items) ? items.filter(isIdentified) : [],
    };
  };

  const findShown = (props: Props, paging: Paging | undefined): readonly Identified[] => {
    const { items, skip, limit, total } = read(props);
    if (!paging || (!limit && !skip) || limit === total) return items;
    const shown: ReadonlySet<unknown> = new Set(paging.activeIds);
    return items.filter(({ _id }) => shown.has(_id));
  };

  return (View: ComponentType<Props>): ComponentType<Props> =>
    class Paginable extends Component<Props, State> {
      static displayName = `paginable(${getDisplayName(View)})`;

      static getDerivedStateFromProps(props: Props, state: State): Partial<State> | null {
        const { filterId, skip: asked, limit, total, isLoading, items } = read(props);
        // A list that shows everything has no pages. Those from before would be out of date when it has some again.
        if (limit === 0) return state.paging ? { paging: undefined } : null;
        if (isLoading && items.length === 0) return null;
        const ids = items.map(({ _id }) => _id);
        const isSameList = filterId === state.filterId && isEqual(ids, state.ids);
        // Until the items of another page are there, those that are loaded must not be taken for them. The list hears that
        // it is loading a moment after the page was asked for.
        const isOnItsWay =
          isSameList && state.paging?.skips.includes(asked) === false && (isLoading || asked !== state.asked);
        const skip = isOnItsWay ? state.skip : asked;
        if (state.paging && isSameList && skip === state.skip && total === state.total)
          return asked === state.asked ? null : { asked };
        const kept = state.initialized ? undefined : keptScroll?.deserializeScroll({ filterId });
        const isBack = kept?.itemId !== undefined && ids.includes(kept.itemId);
        const paging = updatePaging(
          filterId === state.filterId || state.filterId === "" ? state.paging : undefined,
          { ids, skip, limit, total, isFinite, returnTo: isBack ? kept.skip || skip : undefined },
          { maxActiveSkips, maxActiveSpan },
        );
        return { filterId, asked, skip, total, ids, paging };
      }

      override state: State = FIRST;
      readonly #refs = new ElementRefs();
      readonly #scroll = new ListScroll(this.#refs, hasListReversed, {
        onLoader: (...loader) => this.#enter(...loader),
        onScroll: () => this.#follow(),
      });
      readonly #elements = new ElementFactory({
        refs: this.#refs,
        innerLoaders,
        loadMore: (direction, name) => this.#loadMore(direction, name),
        getManager: () => this.#manager,
      });
      readonly #movements = new Movements(this.#refs, this.#scroll);
      readonly #behaviors = new Behaviors(
        (name, argument) => customBehaviors[name]?.(this.#manager, argument, this.props) ?? true,
      );
      readonly #manager = this.#buildManager();
      /** The way back to the reader's place, until it is at its end. */
      #way: AbortController | undefined;
      readonly #settlePage = debounce(() => this.setState({}), SCROLL_DELAY / 10);
      /** The list still shows what the search before has found. */
      #isNewSearch = false;
      /**
       * A reader who goes on to the end before the list is seen in its new place has moved it back to where it was,
       * of which the browser tells nothing.
       */
      #frame = 0;
      /** The page that was asked for last. */
      #wanted = "";
      #seenId: string | undefined;
      readonly #keepPlace = debounce(() => this.#serialize(), SCROLL_DELAY);
      /** While the code of the next page is fetched, the list is still seen, but the address is that page's. */
      readonly #path = window.location.pathname;
      /** Where the list stood when its place was kept. */
      #keptPosition = 0;
      /** Whoever clicks right after scrolling may leave by that click. */
      readonly #keepBeforeLeaving = (): void => {
        const { scroller } = this.#scroll;
        if (!keptScroll || !scroller || !this.state.initialized) return;
        if (Math.abs(scroller.position - this.#keptPosition) <= 1) return;
        this.#keepPlace.cancel();
        this.#serialize();
      };

      get #isReturning(): boolean {
        return this.#way?.signal.aborted === false;
      }

      override componentDidMount(): void {
        document.addEventListener("click", this.#keepBeforeLeaving, true);
        if (this.state.initialized && keptScroll) this.#isShownAgain();
        else this.#drawn();
      }

      /** A page that was hidden while the next one was on its way has lost its scrolling. */
      #isShownAgain(): void {
        this.setState({ initialized: false });
      }

      override getSnapshotBeforeUpdate(_props: Props, { paging }: State): Place | null {
        return isFinite || paging === this.state.paging ? null : this.#scroll.place;
      }

      override componentDidUpdate(_props: Props, { filterId, ids }: State, place: Place | null): void {
        if (keptScroll && this.state.initialized && filterId !== this.state.filterId) {
          if (resetScroll) resetScroll();
          this.#isNewSearch = true;
        }
        // What is found is read from its beginning, though something of it was in view before.
        if (this.#isNewSearch) this.#scroll.scroller?.moveTo(0);
        else if (place && this.#scroll.scroller) {
          this.#scroll.restore(place);
          cancelAnimationFrame(this.#frame);
          this.#frame = requestAnimationFrame(() => this.#loadAhead());
        }
        if (!isEqual(ids, this.state.ids)) this.#isNewSearch = false;
        // Perhaps the page's items were there already, and nothing more will come.
        if (this.state.asked !== this.state.skip && !read(this.props).isLoading) this.#settlePage();
        this.#drawn();
      }

      override componentWillUnmount(): void {
        document.removeEventListener("click", this.#keepBeforeLeaving, true);
        this.#way?.abort();
        this.#scroll.end();
        this.#keepPlace.cancel();
        this.#behaviors.end();
        this.#settlePage.cancel();
        cancelAnimationFrame(this.#frame);
      }

      #drawn(): void {
        this.#scroll.update();
        this.#comeBack();
        this.#movements.goOn();
        this.#behaviors.goOn();
        this.#loadAhead();
      }

      #loadAhead(): void {
        if (!isFinite && loadOnEnter) this.#scroll.loadAhead();
      }

      /** Brings the reader back to where they left the list. */
      #comeBack(): void {
        const { scroller } = this.#scroll;
        if (this.state.initialized || !scroller) return;
        const { filterId, isLoading, items } = read(this.props);
        const kept = keptScroll?.deserializeScroll({ filterId });
        const isThere = kept && items.some(({ _id }) => _id === kept.itemId);
        if (isLoading && !isThere) return;
        const element = kept?.type && this.#refs.get(kept.type, { name: kept.name })?.current;
        if (isThere && kept.type && !element) return;
        if (isThere) {
          this.#enterItem(kept.itemId, true);
          if (element instanceof Element) this.#returnTo(kept);
        }
        this.setState({ initialized: true });
      }

      /**
       * Near the end of what is loaded the list is too short to stand where it did, or becomes so when it is drawn to
       * the end. Then it goes on when the next page has come, unless its reader turns to something else meanwhile.
       */
      #returnTo({ type = "", name, itemOffset = 0 }: Partial<ScrollRecord>): void {
        this.#way?.abort();
        const way = new AbortController();
        this.#way = way;
        const options = { capture: true, passive: true, signal: way.signal };
        for (const input of READERS_MOVES) document.addEventListener(input, () => way.abort(), options);
        this.#movements.move(() => {
          const { scroller } = this.#scroll;
          const element = this.#refs.get(type, { name })?.current;
          if (way.signal.aborted) return true;
          if (!scroller || !(element instanceof Element)) return false;
          const wanted = Math.max(scroller.offsetOf(element) + itemOffset, 0);
          scroller.moveTo(wanted);
          // The count may come later than the items, and a page is open before its items are there.
          const last = this.state.paging?.activeIds[read(this.props).total - 1];
          const isThere = scroller.end >= wanted + SPARE || typeof last === "string";
          if (isThere) way.abort();
          return isThere;
        });
      }

      #nextSkip(direction: Direction): number {
        const { paging } = this.state;
        return paging ? nextSkip(paging, direction, read(this.props).limit) : 0;
      }

      #loadMore(direction: Direction, name: string): void {
        onLoadMore?.(this.props, { direction, name, skip: this.#nextSkip(direction) });
      }

      #enter(direction: Direction, name: string, isByScrolling: boolean): void {
        const { isLoading, total, items, filterId } = read(this.props);
        const skip = this.#nextSkip(direction);
        if (isFinite || !loadOnEnter || isLoading || skip < 0 || skip >= total) return;
        // The beginning is in view only until the reader is back.
        if (direction === DIRECTION_TYPES.TOP && (!this.state.initialized || this.#isReturning)) return;
        // A page that does not come is asked for again when the reader wants it, not by itself.
        const wanted = `${filterId} ${skip} ${items.length}`;
        if (!isByScrolling && wanted === this.#wanted) return;
        this.#wanted = wanted;
        this.#loadMore(direction, name);
      }

      /** Another item may have become the first in view. */
      #follow(): void {
        if (!keptScroll || !this.state.initialized) return;
        if ((this.#scroll.scroller?.position ?? 0) > 1) this.#isNewSearch = false;
        // What is still too short for the reader's place must not be taken for another place.
        if (!this.#isReturning) this.#keepPlace();
        const seen = this.#scroll.first(typesToKeepScroll, topOffset);
        if (!seen?.itemId || seen.itemId === this.#seenId) return;
        this.#seenId = seen.itemId;
        this.#enterItem(seen.itemId);
      }

      #enterItem(itemId: string | undefined, queueBehavior = false): void {
        if (this.#movements.isPending || this.#behaviors.isPending) return;
        const { filterId, skip, items } = read(this.props);
        const kept = keptScroll?.deserializeScroll({ filterId });
        const item = items.find(({ _id }) => _id === itemId);
        const entry = { item, items, itemId, skip: kept?.skip || skip, queueBehavior };
        onItemEnter?.(this.#manager, entry, this.props);
      }

      /** Keeps the place of an item, or the reader's own. */
      #serialize(place: KeptPlace = {}, ...more: readonly unknown[]): void {
        const { scroller } = this.#scroll;
        if (!keptScroll || !scroller || window.location.pathname !== this.#path) return;
        const seen =
          place.item || place.itemId ? undefined : this.#scroll.first(typesToKeepScroll, topOffset);
        const itemId = place.itemId ?? place.item?._id ?? seen?.itemId;
        const type = place.type ?? seen?.type ?? COMPONENT_TYPES.ITEM;
        const name = place.name ?? seen?.name ?? itemId;
        const element = name === undefined ? undefined : this.#refs.get(type, { name })?.current;
        if (!(element instanceof Element) || name === undefined) return;
        this.#keptPosition = scroller.position;
        const { filterId, skip, limit } = read(this.props);
        const page = place.skip ?? (this.state.paging && pageOf(this.state.paging, itemId, limit)) ?? skip;
        const itemOffset = Math.round(scroller.position - scroller.offsetOf(element));
        keptScroll.serializeScroll({ filterId, skip: page, itemId, itemOffset, name, type }, ...more);
      }

      #buildManager(): CommonManager {
        const common: CommonManager = {
          getRef: ({ type, ...element }) => this.#refs.get(type, element),
          getRefs: () => this.#refs.all,
          getItems: () => read(this.props).items,
          getCustomState: () => this.state.custom,
          setCustomState: (custom) =>
            this.setState((state) =>
              isMatch(state.custom, custom) ? null : { custom: { ...state.custom, ...custom } },
            ),
          scrollFromTopList: (pixels) => this.#movements.toPosition(() => pixels),
          scrollFromBottomList: (pixels) => this.#movements.toPosition(({ end }) => end - pixels),
          serializeScroll: (...given) => this.#serialize(...given),
        };
        return buildManager(common, {
          refs: this.#refs,
          elements: this.#elements,
          movements: this.#movements,
          behaviors: this.#behaviors,
          types: [...COMPONENT_TYPES_VALUES, ...customComponentTypes],
          behaviorNames: Object.keys(customBehaviors),
        });
      }

      override render() {
        const { props } = this;
        const { paging, custom } = this.state;
        const { skip, limit, total } = read(props);
        const shown = findShown(props, paging);
        const places = new Map(shown.map(({ _id }, place) => [_id, place]));
        const { Provider } = this.#elements;
        return (
          <Provider value={{ props, skip, limit, total, paging, places }}>
            <View {...props} {...custom} {...{ [itemsPropName]: shown }} PaginableManager={this.#manager} />
          </Provider>
        );
      }
    };
}

export default paginable;
