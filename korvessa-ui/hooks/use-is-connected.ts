import { defaultConnection } from "korvessa-platform/client/default";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useCallback, useContext } from "korvessa-vendor/react";

type Options = Readonly<{
  /** Runs whenever the connection is there again, once it has been asked for. */
  onReconnect?: (() => void) | undefined;
}>;

/** Whether there is a connection, and how to ask for one at once. */
export function useIsConnected({ onReconnect }: Options = {}) {
  const isConnected = useContext(OfflineContext);
  const reconnect = useCallback(() => {
    const connection = defaultConnection();
    if (onReconnect) connection.onReconnect(onReconnect);
    connection.reconnect();
  }, [onReconnect]);
  return { isConnected, reconnect };
}
