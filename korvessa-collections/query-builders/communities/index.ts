/*
 * Gathers the two community queries under the keys `bySearch` and `byEnabled`.
 */
import { communitiesByEnabled } from "./by-enabled";
import { communitiesBySearch } from "./by-search";

export const communitiesQueries = { bySearch: communitiesBySearch, byEnabled: communitiesByEnabled };
