/**
 * Makes the actions that show, hide and reset loading, one scope apart from another.
 */
export const LOADING_BAR_SHOW = "loading-bar/SHOW";
export const LOADING_BAR_HIDE = "loading-bar/HIDE";
export const LOADING_BAR_RESET = "loading-bar/RESET";

export const DEFAULT_LOADING_SCOPE = "default";
/** Lists that are being searched. */
export const SEARCH_LOADING_SCOPE = "search";

/**
 * Type keeps the literal string, so the union below can be told apart by type. showLoading()
 * without an argument gives the scope "default".
 */
const about =
  <const Type extends string>(type: Type) =>
  (scope: string = DEFAULT_LOADING_SCOPE) => ({ type, payload: { scope } });

/** One more thing of this scope is loading. */
export const showLoading = about(LOADING_BAR_SHOW);
export const hideLoading = about(LOADING_BAR_HIDE);
export const resetLoading = about(LOADING_BAR_RESET);

export type LoadingBarAction = ReturnType<typeof showLoading | typeof hideLoading | typeof resetLoading>;
