import { defaultConnection } from "korvessa-platform/client/default";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { followClock } from "korvessa-platform/reactivity/now";
import { _console } from "korvessa-utilities/common/console";

/** In milliseconds. After a longer way nobody knows when the server has looked at its clock. */
const PATIENCE = 20_000;

async function askForTime(): Promise<void> {
  const askedAt = performance.now();
  const time = await defaultConnection().callAsync("users.getCurrentTime", []);
  const took = performance.now() - askedAt;
  if (typeof time === "number" && took < PATIENCE) followClock(time + took / 2);
}

/** Has the page go by the server's clock, as of each connection. */
export const followServersClock = (): Computation =>
  autorun(() => {
    if (!defaultConnection().status().connected) return;
    nonreactive(() => {
      askForTime().catch((error: unknown) => _console.warn("The server has not told its time", error));
    });
  });
