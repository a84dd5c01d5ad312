/*
 * Gathers the default exports into one object, which the meetings cases import as `wantToMeet`.
 */
import byId from "./by-id";
import byIds from "./by-ids";
import byPersonId from "./by-person-id";
import byRequestee from "./by-requestee";
import bySearch from "./by-search";

export const queryBuilders = { byPersonId, byId, byIds, byRequestee, bySearch };
