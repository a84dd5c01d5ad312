/*
 * Reads the community, the person and the login state from the store's `auth` part and adds them
 * as props.
 */
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";

/** Adds where the reader is, and who. */
export const communityData = () =>
  withReduxConnect(({ auth }: StoreState) => ({
    communityId: auth.get("communityId"),
    personId: auth.get("personId"),
    loggedIn: auth.get("loggedIn"),
  }));

export default communityData;
