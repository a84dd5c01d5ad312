import type { Identified } from "korvessa-ui/composers/paginable/elements";
import type { ScrollRecord } from "korvessa-ui/composers/paginable/manager";
import { type Limits, type Paging, updatePaging } from "korvessa-ui/composers/paginable/paging";
import { isEqual } from "korvessa-vendor/lodash";

/** A list as its container gives it. */
export type GivenList = Readonly<{
  filterId: string;
  skip: number;
  limit: number;
  total: number;
  isLoading: boolean;
  items: readonly Identified[];
}>;

/** What is remembered of it from one drawing to the next. */
export type SeenList = Readonly<{
  filterId: string;
  /** The page that the list has asked for, and the last one whose items have come. */
  asked: number;
  skip: number;
  total: number;
  ids: readonly string[];
  paging: Paging | undefined;
}>;

export const UNSEEN: SeenList = {
  filterId: "",
  asked: 0,
  skip: 0,
  total: 0,
  ids: [],
  paging: undefined,
};

type Manner = Readonly<{
  isFinite: boolean;
  limits: Limits;
  /** Where the reader has left the list, as long as they are not back there. */
  findKept: () => Partial<ScrollRecord> | undefined;
}>;

/** Takes note of what the container gives now. Answers null when nothing has changed. */
export function followList(
  last: SeenList,
  { filterId, skip: asked, limit, total, isLoading, items }: GivenList,
  { isFinite, limits, findKept }: Manner,
): Partial<SeenList> | null {
  // A list that shows everything has no pages. Those from before would be out of date when it has some again.
  if (limit === 0) return last.paging ? { paging: undefined } : null;
  if (isLoading && items.length === 0) return null;
  const ids = items.map(({ _id }) => _id);
  const isSameList = filterId === last.filterId && isEqual(ids, last.ids);
  // Until the items of another page are there, those that are loaded must not be taken for them. The list hears that it
  // is loading a moment after the page was asked for.
  const isOnItsWay =
    isSameList && last.paging?.skips.includes(asked) === false && (isLoading || asked !== last.asked);
  const skip = isOnItsWay ? last.skip : asked;
  if (last.paging && isSameList && skip === last.skip && total === last.total)
    return asked === last.asked ? null : { asked };
  const kept = findKept();
  const returnTo = kept?.itemId !== undefined && ids.includes(kept.itemId) ? kept.skip || skip : undefined;
  const isContinued = filterId === last.filterId || last.filterId === "";
  const paging = updatePaging(
    isContinued ? last.paging : undefined,
    { ids, skip, limit, total, isFinite, returnTo },
    limits,
  );
  return { filterId, asked, skip, total, ids, paging };
}

/** The loaded items that are shown. */
export function findShown(
  { items, skip, limit, total }: GivenList,
  paging: Paging | undefined,
): readonly Identified[] {
  if (!paging || (!limit && !skip) || limit === total) return items;
  const shown: ReadonlySet<unknown> = new Set(paging.activeIds);
  return items.filter(({ _id }) => shown.has(_id));
}
