import { defaultConnection } from "korvessa-platform/client/default";
import { isClient } from "korvessa-platform/environment";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { logOfflineWatchdog } from "korvessa-utilities/common/logs/offline-watchdog";
import { ConnectionStatus } from "korvessa-utilities/lib/offline/helpers";

/** Where the offline configuration store says that the device holds the first data. */
export const HAS_INITIAL_DATA = "hasInitialData";

/** When the phone app went to the background. */
export const LAST_PAUSE_KEY = "lastPause";

const PATIENCE_MS = 4000;

/**
 * Stands by while somebody waits for an answer. The connection finds out by itself that it is dead, and then
 * tries again less and less often; with a person waiting, the next attempt is made now.
 */
export class WatchdogDisconnectHelper {
  readonly #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly label: string) {
    if (isClient) this.#timer = setTimeout(() => this.#look(), PATIENCE_MS);
  }

  cancel(): void {
    clearTimeout(this.#timer);
  }

  #look(): void {
    const connection = defaultConnection();
    const { status } = nonreactive(() => connection.status());
    logOfflineWatchdog(`${this.label} has no answer yet, the connection is ${status}`);
    if (status === ConnectionStatus.WAITING) connection.reconnect();
  }
}
