/*
 * Flattens Eventbrite attendees into records of one level. The handler takes the token from the
 * community's connection and lets `fetchDataPaginated` walk through the pages, which applies
 * `toRecord` to each attendee; the pages themselves go along as raw data. Where parts of a record
 * share a column name, the later part wins, so their order matters.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { connectionOf, dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { fetchDataPaginated } from "korvessa-importer/server/adapters/eventbrite/eventbrite-utilities";
import { type Fields, isFields } from "korvessa-platform/ejson";
import eventbriteFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/eventbrite-feed-settings";
import { memberOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { mapKeys, mapValues, omit, pickBy, upperFirst } from "korvessa-vendor/lodash";

/** "first_name" → "firstName"; with a prefix, "city" → "workCity". */
function columnOf(name: string, prefix = ""): string {
  // `address_1` becomes `address1`, and with the prefix `workAddress1`. A separator before a
  // capital letter stays as it is.
  const column = name.replace(/[-_]([a-z\d])/g, (_, first: string) => first.toUpperCase());
  return prefix ? prefix + upperFirst(column) : column;
}

const columnsOf = (fields: unknown, prefix?: string): Fields =>
  isFields(fields) ? mapKeys(fields, (_value, name) => columnOf(name, prefix)) : {};

function toRecord(attendee: Fields): Fields {
  const { costs, profile } = attendee;
  const [work = {}] = recordsAt(profile, "addresses.work");
  // Only costs that are objects count: `tax: null` drops out, while `base_price` with USD and
  // 25.00 becomes `USD 25.00`.
  const prices = mapValues(pickBy(isFields(costs) ? costs : {}, isFields), (cost) =>
    [memberOf(cost, "currency"), memberOf(cost, "major_value")].join(" "),
  );
  // Questions become columns under their full text, without conversion, and an empty answer
  // becomes null. The two work columns at the end exist even for an attendee without a work
  // address.
  return {
    ...columnsOf(omit(attendee, "costs", "profile", "barcodes", "answers")),
    ...columnsOf(isFields(profile) && omit(profile, "addresses")),
    ...columnsOf(work, "work"),
    ...columnsOf(prices),
    ...Object.fromEntries(
      recordsAt(attendee, "answers").map(({ question, answer }) => [question, answer || null]),
    ),
    workAddress2: work["address_2"] ?? null,
    workState: work["state"] ?? null,
  };
}

/** Who has registered for an event. */
export const getEventbritePeople = dataFetcher(
  eventbriteFeedSettingsSchema,
  async ({ settings: { eventId }, community, isTest }) => {
    const { authToken } = connectionOf(community, INTEGRATION_FIELDS.EVENTBRITE);
    const { parsedResponses, finalList } = await fetchDataPaginated({
      url: `${addressOf("eventbrite", "https://www.eventbriteapi.com")}/v3/events/${encodeURIComponent(eventId)}/attendees`,
      token: authToken,
      isTest,
      dataTransformer: toRecord,
      dataPath: "attendees",
      eventId,
    });
    return fetched(finalList, parsedResponses);
  },
);
