/*
 * Tells a reader who has lost the connection so, with a button to try again, and renders nothing
 * while connected. Each try shows a flash under an id of its own; the ids are kept until the
 * connection is back, when their flashes are closed.
 */
import { randomId } from "korvessa-platform/random";
import { close, show } from "korvessa-ui/actions/flashes";
import Button from "korvessa-ui/components/forms/fields/button";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { FLASH_INFO } from "korvessa-utilities/constants/flashes";
import { useCallback, useRef } from "korvessa-vendor/react";

type Props = Readonly<{
  styleName: StyleName;
  flashShow: (...flash: Parameters<typeof show>) => void;
  flashClose: (id: string) => void;
}>;

/** Says that there is no connection, and asks for one. */
function Indicator({ styleName, flashShow, flashClose }: Props) {
  // A ref, since a change to this list needs no new render. It outlasts the renders that return
  // null.
  const openRef = useRef<string[]>([]);
  const closeAll = useCallback(() => {
    // splice(0) empties the list as it hands over the ids, so a later reconnection does not close
    // them again.
    for (const id of openRef.current.splice(0)) flashClose(id);
  }, [flashClose]);
  const { isConnected, reconnect } = useIsConnected({ onReconnect: closeAll });
  // Must stay below the hooks: React needs them called in the same order at every render.
  if (isConnected) return null;
  const tryAgain = (): void => {
    const id = randomId();
    openRef.current.push(id);
    flashShow("Trying to reconnect...", FLASH_INFO, id, true);
    reconnect();
  };
  return (
    <span role="status">
      You are offline{" "}
      <Button
        {...styleName("reconnectButton", "m-xxsmall m-inline-icon")}
        isAppButton
        label="Reconnect"
        icon="sign-in"
        onClick={tryAgain}
      />
    </span>
  );
}

export const OfflineIndicator = withReduxConnect(null, { flashShow: show, flashClose: close })(Indicator);
