import type { Collections } from "korvessa-platform/collection/registry";

export const PREVIEW_SET_PAGE = "PREVIEW_SET_PAGE";

/** Has the preview of the page editor show another page. */
export const setPage = (page: Collections["pages"]["record"]) =>
  ({ type: PREVIEW_SET_PAGE, payload: page }) as const;
