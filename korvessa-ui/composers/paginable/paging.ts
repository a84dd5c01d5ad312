import { type Direction, DIRECTION_TYPES } from "korvessa-ui/composers/paginable/constants";
import { sortBy, uniq } from "korvessa-vendor/lodash";

/** Stands in the place of an item that is not known. */
const UNKNOWN = -1;
type Slot = string | typeof UNKNOWN;

/** What is known of the whole result of one filter. */
export type Paging = Readonly<{
  /** Where the pages begin that were loaded. */
  skips: readonly number[];
  /** By its place in the whole result, each known item. */
  skipIds: readonly Slot[];
  /** The pages that are shown. */
  activeSkips: readonly number[];
  /** The known items in their places, as far as they are shown. */
  activeIds: readonly Slot[];
}>;

export type Limits = Readonly<{
  /** How many pages are shown at most. */
  maxActiveSkips: number;
  /** How many items the pages that are shown may span. */
  maxActiveSpan: number;
}>;

type Change = Readonly<{
  /** The loaded items, in their order. */
  ids: readonly string[];
  /** The open page. */
  skip: number;
  limit: number;
  total: number;
  /** One page in the place of the other. */
  isFinite: boolean;
  /** A page to which the reader returns. */
  returnTo?: number | undefined;
}>;

const inOrder = (skips: readonly number[]): number[] => sortBy(uniq(skips));

/** Pages stand together when each begins where the one before ends. The first page may overlap the second. */
const standTogether = (skips: readonly number[], limit: number): boolean =>
  skips.every((skip, index) => {
    const before = skips[index - 1];
    return before === undefined || skip - before === limit || (before === 0 && skip < limit);
  });

function chooseActive(
  { skip, limit, isFinite, returnTo }: Change,
  shown: readonly number[],
  loaded: readonly number[],
  { maxActiveSkips, maxActiveSpan }: Limits,
): readonly number[] {
  if (returnTo !== undefined)
    return [returnTo - limit, returnTo, returnTo + limit].filter(
      (one) => one === returnTo || loaded.includes(one),
    );
  if (isFinite) return [skip];
  const active = inOrder([...shown, skip]);
  const span = (active.at(-1) ?? 0) + limit - (active[0] ?? 0);
  const isTooLong = active.length > maxActiveSkips || span > maxActiveSpan;
  const isInFirstHalf = active.indexOf(skip) / active.length < 1 / 2;
  const kept = isTooLong ? (isInFirstHalf ? active.slice(0, -1) : active.slice(1)) : active;
  return standTogether(kept, limit) ? kept : [skip];
}

/**
 * The place in the whole result of each page's first item among the loaded ones: they are either the whole beginning
 * of the result, or the loaded pages one after the other, or one page alone.
 */
function placeItems(
  { ids, skip, limit, total, isFinite }: Change,
  skips: readonly number[],
): readonly (readonly [number, number])[] {
  if (isFinite && ids.length <= limit) return [[skip, 0]];
  const isWhole = Math.min((skips.at(-1) ?? 0) + limit, total) <= ids.length;
  let start = 0;
  return skips.map((one, index) => {
    const before = skips[index - 1];
    if (before !== undefined) start += Math.min(one - before, limit);
    return [one, isWhole ? one : start];
  });
}

/** Takes note of the items that are loaded now, and chooses the pages that are shown. */
export function updatePaging(last: Paging | undefined, change: Change, limits: Limits): Paging {
  const { ids, limit, total } = change;
  const loaded = last?.skips ?? [];
  const activeSkips = chooseActive(change, last?.activeSkips ?? [], loaded, limits);
  const skips = inOrder([...loaded, ...activeSkips, change.skip]);

  const present: ReadonlySet<Slot> = new Set(ids);
  const skipIds: Slot[] = Array.from({ length: total }, (_, place) => {
    const id = last?.skipIds[place] ?? UNKNOWN;
    return present.has(id) ? id : UNKNOWN;
  });
  // The count of a result may arrive later than its items.
  for (const [place, start] of placeItems(change, skips))
    for (const [index, id] of ids.slice(start, start + limit).entries()) {
      while (skipIds.length < place + index) skipIds.push(UNKNOWN);
      skipIds[place + index] = id;
    }

  const first = activeSkips[0] ?? 0;
  const end = (activeSkips.at(-1) ?? 0) + limit;
  const activeIds = skipIds.map((id, place) => (place >= first && place < end ? id : UNKNOWN));
  return { skips, skipIds, activeSkips, activeIds };
}

/** Where the next page in a direction begins. Above the first one that is before 0. */
export function nextSkip(
  { activeSkips }: Pick<Paging, "activeSkips">,
  direction: Direction,
  limit: number,
): number {
  const [first, last] = [activeSkips[0], activeSkips.at(-1)];
  if (first === undefined || last === undefined) return 0;
  if (direction === DIRECTION_TYPES.BOTTOM) return last + limit;
  return first === 0 ? -limit : Math.max(0, first - limit);
}

/** The page that is shown and holds an item. */
export function pageOf(
  { activeSkips, skipIds }: Paging,
  itemId: string | undefined,
  limit: number,
): number | undefined {
  const place = itemId === undefined ? -1 : skipIds.indexOf(itemId);
  return activeSkips.find((skip) => skip <= place && place < skip + limit);
}
