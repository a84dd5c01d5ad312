/**
 * What a list's subscription has found: the ids of its documents, in their order. The browser cannot find out by
 * itself. It has only some of the documents, others from elsewhere, and not the texts by which the server searches.
 * It asks for this record by sending the id that it is to have, `resultId`, along with the list's terms.
 */
export const SEARCH_RESULTS = "search-results";

export type SearchResult = Readonly<{ _id: string; ids: readonly string[] }>;
