import { init } from "imports/ui/actions/auth";
import { useOfflineWork } from "imports/startup/client/use-offline-work";
import { userId } from "korvessa-platform/accounts/current-user";
import { autorun } from "korvessa-platform/reactivity/computation";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { useEffect } from "korvessa-vendor/react";

const mapState = ({ auth }: StoreState) => ({ communityId: auth.get("communityId") });

type Given = ReturnType<typeof mapState> & Readonly<{ dispatch: AppDispatch }>;

const withSetup = adds("setup", ({ communityId, dispatch }: Given) => {
  useOfflineWork();
  // Who is signed in follows from documents that arrive later than their sign-in, and change.
  useEffect(() => {
    const computation = autorun(() => {
      userId();
      dispatch(init());
    });
    return () => computation.stop();
  }, [communityId, dispatch]);
  return {};
});

/** Keeps the store in line with who is signed in, and the device with the server. */
export const setup = () => compose(withReduxConnect(mapState), withSetup);
