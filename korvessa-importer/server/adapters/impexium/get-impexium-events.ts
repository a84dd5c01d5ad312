/*
 * Signs in with the settings, reads the whole event list under the tokens of that sign-in and
 * sorts it by eventName.
 */
import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getImpexiumTokens } from "korvessa-importer/server/adapters/impexium/get-impexium-tokens";
import { fetchDataRecursive } from "korvessa-importer/server/adapters/impexium/pages";
import { impexiumSettings } from "korvessa-importer/server/adapters/impexium/settings";
import { sortBy } from "korvessa-vendor/lodash";

/** All events, by name. */
export const getImpexiumEvents = eventFetcher(impexiumSettings, async ({ settings }) => {
  const tokens = await getImpexiumTokens(settings);
  // No isTest is handed on, so the list is read to its end in a trial too.
  const events = await fetchDataRecursive({
    baseUrl: settings.baseUrl,
    ...tokens,
    endPoint: "Events/All/",
  });
  return sortBy(events, "eventName");
});
