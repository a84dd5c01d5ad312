import { OfflineContext } from "korvessa-ui/contexts/offline";
import { adds } from "korvessa-ui/util/compose/composer";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { useContext } from "korvessa-vendor/react";

/** Adds whether the client is connected, as the page around says it. */
export const withIsConnected = ({ callerName = "" }: Readonly<{ callerName?: string }> = {}) =>
  adds("withIsConnected", () => {
    const isConnected = useContext(OfflineContext);
    logOffline(`withIsConnected ${callerName}=${isConnected}`);
    return { isConnected };
  });
