/*
 * Fills the browser's cache for later use without a connection. The composer adds no props to its
 * screen; its effect only starts a timer, which asks the server for a list of files and hands the
 * answer to `fetchEach`. Failures end in the console and do not reach the screen.
 */
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { hasSkippedFetching } from "korvessa-utilities/common/offline";
import { useEffect, useState } from "korvessa-vendor/react";

const DELAY = 60_000;
const TASK = "offline_resources_fetching";

/**
 * Catches its own failure, so that one unreachable file does not reject the `Promise.all` in
 * `fetchEach` and the closing mark is still set.
 */
async function fetchOne({ url, headers }: Readonly<{ url: string; headers: HeadersInit }>): Promise<void> {
  try {
    // Nobody reads the answers: they are to lie in the browser's cache.
    await fetch(url, { headers, mode: "no-cors" });
  } catch (error) {
    _console.error(`Error fetching "${url}"`, error);
  }
}

/** Brings the files to the device without which its screens have holes when there is no connection. */
async function fetchResources(): Promise<void> {
  const [{ call }, { fetchOfflineResourcesMethod }, { transformResourcesForCaching }] = await Promise.all([
    import("korvessa-utilities/lib/ddp/call"),
    import("korvessa-api/api/offline/methods/resources"),
    import("korvessa-api/api/offline/methods/helpers"),
  ]);
  logOffline("Getting offline resources to fetch");
  performance.mark(`${TASK}_start`);
  // The answer comes in the callback and is not awaited: `fetchResources` resolves once the call
  // is made, so its caller's `catch` does not hear of errors that the callback receives.
  call(
    fetchOfflineResourcesMethod,
    {},
    (error, answer) => {
      const skipped = hasSkippedFetching(answer);
      if (error) _console.error("Error fetching offline resources", error);
      else if (skipped) logOffline("Skipped fetching offline resources", skipped);
      else if (answer) void fetchEach(transformResourcesForCaching(answer));
    },
    undefined,
    { queueIfOffline: false },
  );
}

async function fetchEach(entries: readonly Parameters<typeof fetchOne>[0][]): Promise<void> {
  logOffline("Fetching offline resources", entries);
  await Promise.all(entries.map(fetchOne));
  logOffline("Fetched offline resources");
  performance.mark(`${TASK}_end`);
  performance.measure(TASK, `${TASK}_start`, `${TASK}_end`);
}

const withResources = adds("fetchOfflineResources", ({ isConnected }: Readonly<{ isConnected: boolean }>) => {
  // State keeps the value of the first render. A connection that comes or goes later neither
  // starts the timer nor cancels it.
  const [wasConnected] = useState(isConnected);
  useEffect(() => {
    if (!wasConnected) return undefined;
    const timer = setTimeout(() => {
      fetchResources().catch((error: unknown) => _console.error("Error fetching offline resources", error));
    }, DELAY);
    // Leaving within the minute cancels the work; fetches already begun run on.
    return () => clearTimeout(timer);
  }, [wasConnected]);
  return {};
});

/** Fetches these files a minute after the page has begun with a connection. */
export const fetchOfflineResources = () =>
  compose(withIsConnected({ callerName: "fetchOfflineResources" }), withResources);
