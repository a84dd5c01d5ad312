import type { FieldChoice } from "korvessa-platform/documents/types";

/** What lists of meetings leave out. */
export const LISTED_MEETING_FIELDS: FieldChoice = { _searchCache: 0, needsToUpdateSearchCacheData: 0 };
