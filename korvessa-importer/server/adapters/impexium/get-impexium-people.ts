/*
 * Builds one flat record for each registration of an event. After the sign-in it reads two lists,
 * registrations and cancellations, joins them by id, and flattens the nested parts of each
 * registration into columns. The registrations decide which records there are: a cancellation
 * without a registration adds none. Both lists also go along unflattened as the raw data.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getImpexiumTokens } from "korvessa-importer/server/adapters/impexium/get-impexium-tokens";
import { fetchDataRecursive } from "korvessa-importer/server/adapters/impexium/pages";
import { impexiumSettings } from "korvessa-importer/server/adapters/impexium/settings";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { schema } from "korvessa-platform/schema/schema";
import { memberOf } from "korvessa-utilities/common/operation";
import { keyBy, mapKeys, omit, pickBy } from "korvessa-vendor/lodash";

/**
 * The first entry that is marked primary; a list without one gives undefined, so a lone phone with
 * primary false yields no phone column.
 */
const primaryOf = (registration: Fields, path: string): Fields | undefined =>
  recordsAt(registration, path).find(({ primary }) => primary);

/**
 * Prefixes each field, so city under address becomes "address.city". What is no object gives no
 * columns.
 */
const columnsUnder = (name: string, fields: unknown): Fields =>
  isFields(fields) ? mapKeys(fields, (_value, field) => `${name}.${field}`) : {};

/** A registration's own fields win over those that are taken out of its lists, and its cancellation's over both. */
function toRecord(registration: Fields, cancellation: Fields = {}): Fields {
  // countryData is taken out here because only its name is wanted, as the column country.
  const { countryData, ...address } = primaryOf(registration, "addresses") ?? {};
  const found = {
    email: primaryOf(registration, "emails")?.["address"],
    phone: primaryOf(registration, "phones")?.["number"],
    country: memberOf(countryData, "name"),
  };
  // A question without a caption has no column name and is dropped; an answer of null becomes an
  // empty text.
  const answers = recordsAt(registration, "itemizedCustomFields").flatMap(({ caption, value }) =>
    caption ? [[caption, value ?? ""]] : [],
  );
  // Later spreads win. A registration's own email replaces the one from its emails list, an answer
  // replaces a field that has the same name as its caption, and the cancellation comes last. Its
  // primaryOrganization is left out, or the nested object would come back beside the flattened
  // columns.
  return {
    ...pickBy(found, (value) => value !== undefined),
    cancelled: Boolean(cancellation["eventCancellationDate"]),
    ...columnsUnder("address", omit(address, "id", "primary")),
    ...columnsUnder("primaryOrganization", registration["primaryOrganization"]),
    ...omit(registration, "addresses", "emails", "phones", "primaryOrganization", "itemizedCustomFields"),
    ...Object.fromEntries(answers),
    ...omit(cancellation, "primaryOrganization", "cancelledSessions", "sessions"),
  };
}

/** Who has registered for an event, also those who have cancelled. */
export const getImpexiumPeople = dataFetcher(
  impexiumSettings.extend(schema({ eventCode: String })),
  async ({ settings, isTest }) => {
    const { baseUrl, eventCode } = settings;
    const access = { baseUrl, eventCode, isTest, ...(await getImpexiumTokens(settings)) };
    const event = `Events/${encodeURIComponent(eventCode)}`;
    const registrations = await fetchDataRecursive({ ...access, endPoint: `${event}/Registrations/` });
    const cancellations = await fetchDataRecursive({ ...access, endPoint: `${event}/Cancellations/` });
    // Object keys are texts, hence the String() in the lookup below. If an id comes twice, its
    // last cancellation counts.
    const cancellationsById = keyBy(cancellations, "id");
    return fetched(
      registrations.map((registration) =>
        toRecord(registration, cancellationsById[String(registration["id"])]),
      ),
      { registrations, cancellations },
    );
  },
);
