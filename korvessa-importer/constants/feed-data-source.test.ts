/*
 * Checks the tables that describe the data sources of feeds: how a feed's settings join the
 * defaults of its source, and that what is derived from the integrations agrees with them. A last
 * test covers the importer's error.
 */
import {
  DATA_MODEL_OPTIONS_BY_FEED_DATA_SOURCE,
  FEED_DATA_SOURCE_NAMES_CONFIG,
  getIntegrationByKey,
  getIntegrationBySlug,
  INTEGRATIONS,
} from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { FEED_DATA_SOURCE_NAMES, type FeedDataSource } from "korvessa-utilities/constants/data-feeds";
import { expect, test } from "vitest";

const { CADMIUM, CADMIUM_DRAVELO, CVENT, XML } = FEED_DATA_SOURCE_NAMES;
/**
 * The rest parameter lets a test leave the feed out; spreading undefined then gives an empty
 * object.
 */
const settingsOf = (source: FeedDataSource, ...feedInfo: object[]) =>
  FEED_DATA_SOURCE_NAMES_CONFIG[source]?.getSettings({ ...feedInfo[0] });

test("the settings of a feed lie over those that hold for its source", () => {
  expect(settingsOf(CVENT)).toEqual({ isUpdateEnabled: true });
  const cventFeedSettings = { isUpdateEnabled: false, eventId: "7" };
  // The default gives way to the feed's own value, and the XML settings stay out because a
  // descriptor reads just its own field.
  expect(settingsOf(CVENT, { cventFeedSettings, xmlFeedSettings: { url: "x" } })).toEqual(cventFeedSettings);
  expect(settingsOf(XML)).toEqual({});
  expect(settingsOf(CADMIUM)).toEqual({ eventWebsite: expect.stringContaining("https://") });
  // Both names share one descriptor object, hence `toBe`.
  expect(FEED_DATA_SOURCE_NAMES_CONFIG[CADMIUM_DRAVELO]).toBe(FEED_DATA_SOURCE_NAMES_CONFIG[CADMIUM]);
});

test("every integration is found by its names, and offers what it has fetchers for", () => {
  const all = Object.values(INTEGRATIONS);
  // The lookup returns the first match, so of two integrations with the same slug the second could
  // not be reached.
  expect(new Set(all.map(({ slug }) => slug)).size).toBe(all.length);
  for (const integration of all) {
    const { key, slug, dataFetchers, dateFormat } = integration;
    expect([getIntegrationByKey(key), getIntegrationBySlug(slug)]).toEqual([integration, integration]);
    expect(FEED_DATA_SOURCE_NAMES_CONFIG[key]).toMatchObject({ settingsFieldName: "dataFeedSettings" });
    expect(FEED_DATA_SOURCE_NAMES_CONFIG[key]?.dateTimeFormat).toBe(dateFormat);
    // The order counts as well: options are offered in the order of the fetchers.
    expect(DATA_MODEL_OPTIONS_BY_FEED_DATA_SOURCE[key]?.map((option) => option.text)).toEqual(
      Object.keys(dataFetchers),
    );
  }
  expect(getIntegrationBySlug("nobody")).toBeUndefined();
});

test("an importer's error tells what stands behind it, and where that was", () => {
  const cause = new Error("socket hang up");
  const error = new ImporterError("Connection Error", cause.message, cause);
  expect(error).toMatchObject({ message: "Connection Error", detail: "socket hang up", stack: cause.stack });
  // Without a cause the stack is the error's own and names this test; with one, as above, it is
  // the cause's.
  expect(new ImporterError("Locked").stack).toContain("feed-data-source.test");
});
