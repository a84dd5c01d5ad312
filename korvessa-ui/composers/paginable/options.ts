import { COMPONENT_TYPES, PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import type { Direction } from "korvessa-ui/composers/paginable/constants";
import type { Identified } from "korvessa-ui/composers/paginable/elements";
import type { CommonManager, ScrollRecord } from "korvessa-ui/composers/paginable/manager";
import type { ValueOf } from "korvessa-utilities/constants/table";

/** What the container of a list says of the open page. */
export type ListState<Total extends string> = Readonly<{
  skip?: number | undefined;
  limit?: number | undefined;
  isLoading?: boolean | undefined;
  filterId?: string | undefined;
}> &
  Readonly<Partial<Record<Total, number>>>;

export type ItemEntry = Readonly<{
  item: Identified | undefined;
  /** All that are loaded. */
  items: readonly Identified[];
  itemId: string | undefined;
  skip: number;
  /** What follows from it has to wait until the list is at rest. */
  queueBehavior: boolean;
}>;

/** An operation of a list's own. One that answers false, as it cannot be done yet, is tried again. */
export type Behavior<Props, Argument = never> = (
  manager: CommonManager,
  argument: Argument,
  props: Props,
) => boolean;

export type PaginableOptions<Total, Custom extends string, Own, Props> = Readonly<{
  mode?: ValueOf<typeof PAGINABLE_MODE>;
  /** Tells one search from another; without it the property `filterId` does. */
  getFilterId?: (props: Props) => string | null | undefined;
  /** The property with the loaded items. */
  itemsPropName: string;
  /** The property that says how many items there are in all. */
  totalPropName: Total;
  /** Further types of elements, such as the headings of days. */
  customComponentTypes?: readonly Custom[];
  customBehaviors?: Own;
  onLoadMore?: (props: Props, page: Readonly<{ direction: Direction; name: string; skip: number }>) => void;
  /** Another item has become the first in view. Answers false to be told again when the list has been drawn. */
  onItemEnter?: (manager: CommonManager, entry: ItemEntry, props: Props) => boolean;
  /** Both together let a reader come back to their place in the list. */
  serializeScroll?: ((place: ScrollRecord, ...more: readonly unknown[]) => void) | false;
  deserializeScroll?:
    | ((list: Readonly<{ filterId: string }>) => Partial<ScrollRecord> | null | undefined)
    | false;
  /** Another search has begun. */
  resetScroll?: (() => void) | false;
  /** By these the reader's place is known. */
  typesToKeepScroll?: readonly string[];
  scrollWaypointConfig?: Readonly<{
    /** What covers the beginning of the list, in pixels. */
    topOffset?: number;
  }>;
  /** The list is drawn from its end. */
  hasListReversed?: boolean;
  /** How many pages are shown at most. Those furthest from the reader go. */
  maxActiveSkips?: number;
  /** The same in items. */
  maxActiveSpan?: number;
  /** False leaves loading to the reader's clicks. */
  loadOnEnter?: boolean;
  /** How far from each end items carry a loader, in pages. */
  innerLoaders?: readonly number[];
}>;

export type Props = Readonly<Record<string, unknown>>;

/** The options of any list. */
export type AnyOptions = PaginableOptions<
  string,
  string,
  Readonly<Record<string, Behavior<Props, unknown>>>,
  Props
>;

/** What a list does when nobody says otherwise. */
export const DEFAULTS = {
  mode: PAGINABLE_MODE.INFINITE,
  getFilterId: ({ filterId }: Props) => (typeof filterId === "string" ? filterId : undefined),
  customComponentTypes: [],
  customBehaviors: {},
  typesToKeepScroll: [COMPONENT_TYPES.ITEM],
  hasListReversed: false,
  maxActiveSkips: 5,
  maxActiveSpan: Infinity,
  loadOnEnter: true,
  innerLoaders: [1 / 2],
} satisfies Partial<AnyOptions>;

export type Settings = AnyOptions & Readonly<Required<Pick<AnyOptions, keyof typeof DEFAULTS>>>;
