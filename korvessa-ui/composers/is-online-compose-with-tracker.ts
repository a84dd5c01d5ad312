import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

const callerName = "appWithTrackerMapper";

/** Adds whether the client is connected, for the application around all pages, which tells them. */
export const isOnlineComposeWithTracker = composeWhileDrawn(
  (_props: object, onData: OnData<{ isConnected: boolean }>) =>
    onData(null, { isConnected: isOnline({ callerName, reactive: true }) }),
  { propsToWatch: [] },
  { composerName: callerName },
);
