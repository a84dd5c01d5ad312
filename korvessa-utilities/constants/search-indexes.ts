import { COLLECTIONS_NAMES } from "./collections-names";

/** The search engine's indexes. There, the cluster's name stands before each. */
export const USERS_ES_INDEX_NAME = "users";
export const MEETINGS_ES_INDEX_NAME = COLLECTIONS_NAMES.MEETINGS;
export const MESSAGES_ES_INDEX_NAME = COLLECTIONS_NAMES.MESSAGES;
export const SYSTEM_EVENT_ES_INDEX_NAME = COLLECTIONS_NAMES.SYSTEM_EVENTS;

export type SearchIndexName =
  | typeof USERS_ES_INDEX_NAME
  | typeof MEETINGS_ES_INDEX_NAME
  | typeof MESSAGES_ES_INDEX_NAME
  | typeof SYSTEM_EVENT_ES_INDEX_NAME;
