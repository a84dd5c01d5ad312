import type { StoreState } from "korvessa-ui/store-state";

/** The path of the page, for `useSelector`. */
export const selectPathname = ({ routing }: StoreState): string =>
  routing.locationBeforeTransitions?.pathname ?? window.location.pathname;
