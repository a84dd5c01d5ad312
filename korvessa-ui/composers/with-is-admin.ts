import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";

/** Adds whether the signed-in person administers the community, or the platform. */
export const withIsAdmin = withReduxConnect(({ auth }: StoreState) => ({
  isAdmin: Boolean(auth.get("isAdmin")),
  isKorvessaAdmin: Boolean(auth.get("isKorvessaAdmin")),
}));
