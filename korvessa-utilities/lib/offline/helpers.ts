import type { ConnectionStatus as StatusRecord } from "korvessa-platform/client/link";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { table, type ValueOf } from "korvessa-utilities/constants/table";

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

declare global {
  /** What the community has switched on; the page or the first data say so. */
  var ENABLED_FEATURES: readonly string[] | undefined;
}

export const isOfflineEnabled = (): boolean =>
  Boolean(globalThis.ENABLED_FEATURES?.includes(COMMUNITY_FEATURES.OFFLINE.value));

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
