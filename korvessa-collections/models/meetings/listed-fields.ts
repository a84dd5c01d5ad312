import type { FieldChoice } from "korvessa-platform/documents/types";

/** What lists of meetings leave out. */
export const LISTED_MEETING_FIELDS: FieldChoice = { _searchCache: 0, needsToUpdateSearchCacheData: 0 };

/** For lists of what comes next: what has no day yet comes after all that has one. */
export const SOONEST_FIRST = { hasStartDate: -1, startsAt: 1 } as const;
