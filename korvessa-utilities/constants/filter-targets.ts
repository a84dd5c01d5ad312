/*
 * Names the lists that filters apply to and gives each its default order. The sorts are keyed by
 * the target's text, such as "people", not by the key `PEOPLE`.
 */
import { SORT_ORDER, type SortOrder } from "./sfs";
import { table, type ValueOf } from "./table";

/** The lists to which a saved filter can belong. */
export const FILTER_TARGETS = table({
  PEOPLE: "people",
  ORGANIZATIONS: "organizations",
  MEETINGS: "meetings",
  MEETINGS_MEMBERSHIPS: "meetings-memberships",
  COMMUNITIES: "communities",
  ADMINS: "admins",
});

export type FilterTarget = ValueOf<typeof FILTER_TARGETS>;

export type Sort = Readonly<{ field: string; order: SortOrder }>;

/**
 * Returns a list because a sort may have several fields; each default uses one.
 */
const ascending = (field: string): readonly Sort[] => [{ field, order: SORT_ORDER.ASCENDING }];

/**
 * The `Record` type makes the compiler demand a sort for every target, so a new target cannot be
 * added without one.
 */
export const DEFAULT_SORTS: Readonly<Record<FilterTarget, readonly Sort[]>> = table({
  [FILTER_TARGETS.PEOPLE]: ascending("lastName"),
  [FILTER_TARGETS.ORGANIZATIONS]: ascending("name"),
  [FILTER_TARGETS.MEETINGS]: ascending("startsAt"),
  [FILTER_TARGETS.MEETINGS_MEMBERSHIPS]: ascending("createdAt"),
  [FILTER_TARGETS.COMMUNITIES]: ascending("name"),
  [FILTER_TARGETS.ADMINS]: ascending("username"),
});

/** How a bulk action names its records. */
export const REMOVE_FILTER_TYPES = table({ IDS: "ids", ID: "id", SELECTION: "selection" });
