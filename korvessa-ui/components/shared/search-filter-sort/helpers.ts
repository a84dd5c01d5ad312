/** On a narrow page the search covers the list while the page's root element has this class. */
const SHOWS_SEARCH = "global-m-show-search";

/** Whether something is searched for. "No" is something, an emptied text is nothing. */
export const hasFilter = (value: unknown): boolean =>
  typeof value === "string" ? value !== "" : value != null;

export const addGlobalSearchMarkup = (): void => document.documentElement.classList.add(SHOWS_SEARCH);
export const removeGlobalSearchMarkup = (): void => document.documentElement.classList.remove(SHOWS_SEARCH);
