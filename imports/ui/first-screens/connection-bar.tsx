import { defaultConnection } from "korvessa-platform/client/default";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useContext } from "korvessa-vendor/react";

/** Says that there is no connection, and what becomes of that which somebody does meanwhile. */
export function ConnectionBar() {
  const isOnline = useContext(OfflineContext);
  const isConnected = useTracker(() => defaultConnection().status().connected, []);
  return (
    <p role="status" className="connection">
      {!isOnline && "You are offline. What you do now is kept, and sent when the connection is back."}
      {isOnline && !isConnected && "The connection is lost. Trying again …"}
    </p>
  );
}
