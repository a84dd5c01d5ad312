import { ONE_SIGNAL_CURRENT_PLAYER_ID } from "imports/ui/actions/cordova/constants";
import { onLogin } from "korvessa-platform/accounts/client";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { getCookie, setCookie } from "korvessa-utilities/cookie";
import { call } from "korvessa-utilities/lib/ddp/call";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";

const TEN_YEARS = 3650;

/** The name of this installation at the push service. */
let playerId: string | undefined;

/** The next start knows it before the push service has answered. */
export function keepPlayerId(id: string | undefined): void {
  playerId = id;
  setCookie(ONE_SIGNAL_CURRENT_PLAYER_ID, { playerId }, { expires: TEN_YEARS });
}

function readPlayerId(): string | undefined {
  try {
    return textOf(JSON.parse(getCookie(ONE_SIGNAL_CURRENT_PLAYER_ID) ?? "null"), "playerId");
  } catch {
    return undefined;
  }
}

/**
 * Tells the server with each sign-in on which phone the member is. A stored session goes on before the page knows where
 * it is, so the scope comes from the device.
 */
export const registerPlayerOnLogin = (): (() => void) =>
  onLogin(() => {
    playerId ??= readPlayerId();
    if (!playerId) return;
    call("communication/setPlayerId", { ...getCookieScopeOrNull(), playerId }, (error, result) => {
      if (error) _console.error(`Error setting playerId ${playerId}`, error);
      else _console.log(`Result from setting playerId ${playerId}`, result);
    });
  });
