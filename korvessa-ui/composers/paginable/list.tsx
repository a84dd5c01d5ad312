import { Behaviors } from "korvessa-ui/composers/paginable/behaviors";
import { buildManager } from "korvessa-ui/composers/paginable/build-manager";
import {
  COMPONENT_TYPES_VALUES,
  type Direction,
  DIRECTION_TYPES,
  PAGINABLE_MODE,
  SCROLL_DELAY,
} from "korvessa-ui/composers/paginable/constants";
import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import { ElementFactory, type Identified } from "korvessa-ui/composers/paginable/elements";
import { ListScroll, type Place } from "korvessa-ui/composers/paginable/list-scroll";
import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import { Movements } from "korvessa-ui/composers/paginable/movements";
import type { Props, Settings } from "korvessa-ui/composers/paginable/options";
import { nextSkip } from "korvessa-ui/composers/paginable/paging";
import { findPlace, ReadersPlace } from "korvessa-ui/composers/paginable/readers-place";
import { findShown, followList, UNSEEN } from "korvessa-ui/composers/paginable/seen-list";
import type { GivenList, SeenList } from "korvessa-ui/composers/paginable/seen-list";
import { debounce, isEqual, isMatch } from "korvessa-vendor/lodash";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type ListProps = Readonly<{
  settings: Settings;
  View: ComponentType<Props>;
  /** What the list's container gives. */
  given: Props;
}>;

type State = SeenList &
  Readonly<{
    /** The reader is where they were before, or there was no such place. */
    initialized: boolean;
    custom: Props;
  }>;

const isIdentified = (item: unknown): item is Identified =>
  typeof item === "object" && item !== null && "_id" in item && typeof item._id === "string";

const numberOf = (value: unknown): number => (typeof value === "number" ? value : 0);

function readList({ settings, given }: ListProps): GivenList {
  const items = given[settings.itemsPropName];
  return {
    filterId: settings.getFilterId(given) ?? "",
    skip: numberOf(given["skip"]),
    limit: numberOf(given["limit"]),
    total: numberOf(given[settings.totalPropName]),
    isLoading: given["isLoading"] === true,
    items: Array.isArray(items) ? items.filter(isIdentified) : [],
  };
}

const showsOnePage = ({ mode }: Settings): boolean => mode === PAGINABLE_MODE.FINITE;

/** A list of many pages around its view. */
export class PaginableList extends Component<ListProps, State> {
  static getDerivedStateFromProps(props: ListProps, state: State): Partial<State> | null {
    const { settings } = props;
    const list = readList(props);
    return followList(state, list, {
      isFinite: showsOnePage(settings),
      limits: settings,
      findKept: () => (state.initialized ? undefined : findPlace(settings, list.filterId)),
    });
  }

  override state: State = { ...UNSEEN, initialized: false, custom: {} };
  readonly #settings = this.props.settings;
  readonly #keepsPlace = Boolean(this.#settings.serializeScroll && this.#settings.deserializeScroll);
  readonly #refs = new ElementRefs();
  readonly #scroll = new ListScroll(this.#refs, this.#settings.hasListReversed, {
    onLoader: (...loader) => this.#enter(...loader),
    onScroll: () => this.#follow(),
  });
  readonly #elements = new ElementFactory({
    refs: this.#refs,
    innerLoaders: this.#settings.innerLoaders,
    loadMore: (direction, name) => this.#loadMore(direction, name),
    getManager: () => this.#manager,
  });
  readonly #movements = new Movements(this.#refs, this.#scroll);
  readonly #behaviors = new Behaviors(
    (name, argument) =>
      this.#settings.customBehaviors[name]?.(this.#manager, argument, this.props.given) ?? true,
  );
  readonly #place = new ReadersPlace({
    settings: this.#settings,
    refs: this.#refs,
    scroll: this.#scroll,
    movements: this.#movements,
    getList: () => ({ ...readList(this.props), paging: this.state.paging }),
  });
  readonly #manager = this.#buildManager();
  readonly #settlePage = debounce(() => this.setState({}), SCROLL_DELAY / 10);
  /** The list still shows what the search before has found. */
  #isNewSearch = false;
  /**
   * A reader who goes on to the end before the list is seen in its new place has moved it back to where it was, of which
   * the browser tells nothing.
   */
  #frame = 0;
  /** The page that was asked for last. */
  #wanted = "";
  #seenId: string | undefined;
  /** The first item in view, while the list's parent is not ready to hear of it. */
  #unheardId: string | undefined;
  readonly #keepBeforeLeaving = (): void => {
    if (this.#keepsPlace && this.state.initialized) this.#place.keepIfMoved();
  };

  override componentDidMount(): void {
    document.addEventListener("click", this.#keepBeforeLeaving, true);
    if (this.state.initialized && this.#keepsPlace) this.#isShownAgain();
    else this.#drawn();
  }

  /** A page that was hidden while the next one was on its way has lost its scrolling. */
  #isShownAgain(): void {
    this.setState({ initialized: false }, () => this.#drawn());
  }

  /** Whether the reader is back at their place is not seen, and each drawing costs as much as the list is long. */
  override shouldComponentUpdate(props: ListProps, { paging, custom }: State): boolean {
    return props !== this.props || paging !== this.state.paging || custom !== this.state.custom;
  }

  override getSnapshotBeforeUpdate(_props: ListProps, { paging }: State): Place | null {
    return showsOnePage(this.#settings) || paging === this.state.paging ? null : this.#scroll.place;
  }

  override componentDidUpdate(_props: ListProps, { filterId, ids }: State, place: Place | null): void {
    const { resetScroll } = this.#settings;
    if (this.#keepsPlace && this.state.initialized && filterId !== this.state.filterId) {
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
    if (this.state.asked !== this.state.skip && !readList(this.props).isLoading) this.#settlePage();
    this.#drawn();
  }

  override componentWillUnmount(): void {
    document.removeEventListener("click", this.#keepBeforeLeaving, true);
    this.#place.end();
    this.#scroll.end();
    this.#behaviors.end();
    this.#settlePage.cancel();
    cancelAnimationFrame(this.#frame);
  }

  #drawn(): void {
    this.#scroll.update();
    this.#comeBack();
    this.#movements.goOn();
    this.#behaviors.goOn();
    if (this.#unheardId) this.#enterItem(this.#unheardId);
    this.#loadAhead();
  }

  #loadAhead(): void {
    if (showsOnePage(this.#settings) || !this.#settings.loadOnEnter) return;
    this.#scroll.loadAhead();
    // As long as the loader above the first items is in view, it asks for what comes before them.
    if (this.state.initialized) this.#scroll.open();
  }

  /** Brings the reader back to where they left the list. */
  #comeBack(): void {
    if (this.state.initialized || !this.#scroll.scroller) return;
    const { filterId, isLoading, items } = readList(this.props);
    const kept = findPlace(this.#settings, filterId);
    const isThere = kept && items.some(({ _id }) => _id === kept.itemId);
    if (isLoading && !isThere) return;
    const element = kept?.type && this.#refs.get(kept.type, { name: kept.name })?.current;
    if (isThere && kept.type && !element) return;
    if (isThere) {
      this.#enterItem(kept.itemId, true);
      if (element instanceof Element) this.#place.returnTo(kept);
    }
    this.setState({ initialized: true }, () => this.#drawn());
  }

  #nextSkip(direction: Direction): number {
    const { paging } = this.state;
    return paging ? nextSkip(paging, direction, readList(this.props).limit) : 0;
  }

  #loadMore(direction: Direction, name: string): void {
    const page = { direction, name, skip: this.#nextSkip(direction) };
    this.#settings.onLoadMore?.(this.props.given, page);
  }

  #enter(direction: Direction, name: string, isByScrolling: boolean): void {
    const { isLoading, total, items, filterId } = readList(this.props);
    const skip = this.#nextSkip(direction);
    const loadsAhead = !showsOnePage(this.#settings) && this.#settings.loadOnEnter;
    if (!loadsAhead || isLoading || skip < 0 || skip >= total) return;
    // The beginning is in view only until the reader is back.
    if (direction === DIRECTION_TYPES.TOP && (!this.state.initialized || this.#place.isReturning)) return;
    // A page that does not come is asked for again when the reader wants it, not by itself.
    const wanted = `${filterId} ${skip} ${items.length}`;
    if (!isByScrolling && wanted === this.#wanted) return;
    this.#wanted = wanted;
    this.#loadMore(direction, name);
  }

  /** Another item may have become the first in view. */
  #follow(): void {
    if (!this.#keepsPlace || !this.state.initialized) return;
    if ((this.#scroll.scroller?.position ?? 0) > 1) this.#isNewSearch = false;
    // What is still too short for the reader's place must not be taken for another place.
    if (!this.#place.isReturning) this.#place.keepSoon();
    const seen = this.#place.seen();
    if (!seen?.itemId || seen.itemId === this.#seenId) return;
    this.#seenId = seen.itemId;
    this.#enterItem(seen.itemId);
  }

  #enterItem(itemId: string | undefined, queueBehavior = false): void {
    this.#unheardId = undefined;
    if (this.#movements.isPending || this.#behaviors.isPending) return;
    const { filterId, skip, items } = readList(this.props);
    const item = items.find(({ _id }) => _id === itemId);
    const place = findPlace(this.#settings, filterId)?.skip || skip;
    const entry = { item, items, itemId, skip: place, queueBehavior };
    const isHeard = this.#settings.onItemEnter?.(this.#manager, entry, this.props.given) ?? true;
    if (!isHeard) this.#unheardId = itemId;
  }

  #buildManager(): CommonManager {
    const common: CommonManager = {
      getRef: ({ type, ...element }) => this.#refs.get(type, element),
      getRefs: () => this.#refs.all,
      getItems: () => readList(this.props).items,
      getCustomState: () => this.state.custom,
      setCustomState: (custom) =>
        this.setState((state) =>
          isMatch(state.custom, custom) ? null : { custom: { ...state.custom, ...custom } },
        ),
      scrollFromTopList: (pixels) => this.#movements.toPosition(() => pixels),
      scrollFromBottomList: (pixels) => this.#movements.toPosition(({ end }) => end - pixels),
      serializeScroll: (...given) => this.#place.keep(...given),
    };
    return buildManager(common, {
      refs: this.#refs,
      elements: this.#elements,
      movements: this.#movements,
      behaviors: this.#behaviors,
      types: [...COMPONENT_TYPES_VALUES, ...this.#settings.customComponentTypes],
      behaviorNames: Object.keys(this.#settings.customBehaviors),
    });
  }

  override render() {
    const { View, given } = this.props;
    const { paging, custom } = this.state;
    const list = readList(this.props);
    const { skip, limit, total } = list;
    const shown = findShown(list, paging);
    const places = new Map(shown.map(({ _id }, place) => [_id, place]));
    const { Provider } = this.#elements;
    return (
      <Provider value={{ props: given, skip, limit, total, paging, places }}>
        <View
          {...given}
          {...custom}
          {...{ [this.#settings.itemsPropName]: shown }}
          PaginableManager={this.#manager}
        />
      </Provider>
    );
  }
}
