import { defaultConnection } from "korvessa-platform/client/default";
import { autorun, type Computation } from "korvessa-platform/reactivity/computation";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { ConnectionStatus, decideIsOnline, isOfflineEnabled } from "korvessa-utilities/lib/offline/helpers";
import { onlineRecord, recordOnline } from "korvessa-utilities/lib/offline/offline";

/**
 * Follows the connection and says whether the client counts as online. Where nothing works offline it always
 * does. The phone app stops this when it goes to the background and starts another one when it is back.
 */
export const initializeOfflineDetection = (): Computation =>
  autorun(() => {
    const { status: prevStatus, isOnline: previous } = onlineRecord.get() ?? {};
    if (isAdmin || !isOfflineEnabled()) {
      if (previous !== "online")
        recordOnline(ConnectionStatus.CONNECTED, "online", ConnectionStatus.CONNECTED);
      return;
    }
    logOffline(`OFFLINE - previous:  ${prevStatus}, ${previous}`);
    const connection = defaultConnection().status();
    // Attempts to connect are tolerated after a loss, but they bring nobody back who counts as offline already. Until the
    // new connection has brought what the screens show, they go on with what the device has.
    const isStillAway = previous === "offline" && !defaultConnection().isCaughtUp();
    const now = isStillAway ? "offline" : decideIsOnline(connection.status, connection, { prevStatus });
    logOffline(`OFFLINE - now:  ${connection.status}, ${now}   ---- ${JSON.stringify(connection)}`);
    if (now !== previous) recordOnline(connection.status, now, prevStatus);
  });
