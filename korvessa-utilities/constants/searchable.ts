/** Marks the search-cache entry that holds a record's name. */
export const IDENTITY_TAG = "identity";
