import type { ConnectionStatus as StatusRecord } from "korvessa-platform/client/link";
import { table, type ValueOf } from "korvessa-utilities/constants/table";
import { isOfflineEnabled } from "korvessa-utilities/lib/offline/enabled-features";

export { isOfflineEnabled };

export const ConnectionStatus = table({
  CONNECTED: "connected",
  CONNECTING: "connecting",
  FAILED: "failed",
  WAITING: "waiting",
  OFFLINE: "offline",
});

export type ConnectionStatusName = ValueOf<typeof ConnectionStatus>;
export type OnlineFlag = "online" | "offline";

/** So many attempts to connect again may fail before the client counts as offline. */
const TOLERATED_RETRIES = 3;

/**
 * A connection that was there and is lost counts as online while the first attempts to get it back are made;
 * once offline, the client is online again only when it is connected.
 */
export function decideIsOnline(
  status: ConnectionStatusName,
  { retryCount }: Pick<StatusRecord, "retryCount">,
  { prevStatus }: Readonly<{ prevStatus?: ConnectionStatusName | undefined }>,
): OnlineFlag {
  const { CONNECTED, CONNECTING, FAILED, WAITING, OFFLINE } = ConnectionStatus;
  const wasLost = prevStatus === WAITING || prevStatus === OFFLINE;
  switch (status) {
    case FAILED:
    case OFFLINE:
      return "offline";
    case CONNECTING:
      return wasLost ? "offline" : "online";
    case WAITING: {
      const isTolerated = prevStatus === CONNECTED || prevStatus === WAITING;
      return isTolerated && retryCount < TOLERATED_RETRIES ? "online" : "offline";
    }
    default:
      return "online";
  }
}
