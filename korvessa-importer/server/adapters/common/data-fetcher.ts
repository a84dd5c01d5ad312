import type Community from "korvessa-collections/models/communities/community";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { type FieldError, ValidationError } from "korvessa-platform/errors";
import type { Schema } from "korvessa-platform/schema/schema";
import { integrationSchemas } from "korvessa-schema/models/communities/integrations";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { INTEGRATION_FIELDS, type IntegrationField } from "korvessa-utilities/constants/data-feeds";

/** What fetchers need to know of an import job. */
type FeedJob = Readonly<{
  _id: string;
  feedInfo?: Readonly<{ dataFeedSettings?: Readonly<Fields> | undefined }> | undefined;
}>;

/** What they need to know of the community, with its connections to outside systems. */
export type FeedCommunity = Readonly<
  Pick<Community, "_id"> & Partial<Pick<Community, "timeZone" | "startsAt" | "endsAt" | IntegrationField>>
>;

export type FetchResult = Readonly<{
  /** The records: each is a row of the import, and its keys are the columns. */
  jsonArray: readonly Readonly<Fields>[];
  /** What was fetched, as JSON, to be kept with the run. */
  rawData: string;
  /** A form between the two, as JSON. */
  transformedData?: string;
  /** Whether null in a column only fills a gap: the system has not said that there is nothing. */
  isGap?: (column: string) => boolean;
}>;

/** Reads the records of one data model from an outside system. It fails when it cannot read them all. */
export type DataFetcher = (
  importJob: FeedJob,
  community: FeedCommunity,
  /** Only what has changed since then, where the system can tell. Without it everything. */
  afterDate?: Date | string | null,
  /** `isTest` asks for a few records, to be looked at. */
  options?: Readonly<{ isTest?: boolean }>,
) => Promise<FetchResult>;

export type Feed<Settings> = Readonly<{
  settings: Settings;
  importJob: FeedJob;
  community: FeedCommunity;
  afterDate: Date | string | undefined;
  isTest: boolean;
}>;

const asFeedSettings = (feedSettings: Fields): Fields => ({ feedSettings });

/** For the operator, who writes it into a file: which settings are missing, or have a wrong form. */
export function settingsError(errors: readonly FieldError[], inFile = asFeedSettings): ImporterError {
  const example = inFile(Object.fromEntries(errors.map(({ name }) => [name, "…"])));
  const reasons = errors.map(describeFieldError).join(", ");
  return new ImporterError(
    "Missing Settings",
    `${reasons}. The file of --with says it, as in ${JSON.stringify(example)}`,
  );
}

function parseSettings<Settings extends object>(
  form: Schema<Settings>,
  given: Readonly<Fields>,
  inFile = asFeedSettings,
): Settings {
  try {
    return form.parse(decryptAll(given));
  } catch (error) {
    throw error instanceof ValidationError ? settingsError(error.errors, inFile) : error;
  }
}

/**
 * A data fetcher whose settings have this form. It gets them with readable secrets; a job whose settings lack
 * something fails before anything is sent. What an adapter cannot do without, but the stored settings can, it adds:
 * `StoredSchema.extend(schema({ apiKey: String }))`.
 */
export const dataFetcher =
  <Settings extends object>(
    settings: Schema<Settings>,
    read: (feed: Feed<Settings>) => Promise<FetchResult>,
  ): DataFetcher =>
  async (importJob, community, afterDate, { isTest = false } = {}) =>
    read({
      settings: parseSettings(settings, importJob.feedInfo?.dataFeedSettings ?? {}),
      importJob,
      community,
      afterDate: afterDate || undefined,
      isTest,
    });

/** Lists the events that a connection offers, for an administrator to choose from. */
export type EventFetcher = (
  connection: Readonly<{ community: FeedCommunity; dataFeedSettings?: Readonly<Fields> }>,
) => Promise<unknown>;

/** An event fetcher whose settings have this form. It gets them with readable secrets. */
export const eventFetcher =
  <Settings extends object, Event>(
    settings: Schema<Settings>,
    read: (connection: Pick<Feed<Settings>, "settings" | "community">) => Promise<Event[]>,
  ) =>
  async ({ dataFeedSettings = {}, community }: Parameters<EventFetcher>[0]): Promise<Event[]> =>
    read({ settings: parseSettings(settings, dataFeedSettings, (connection) => connection), community });

/** Where somebody signs in, by the names that the command "connect" has for them. */
const SIGNED_IN: Readonly<Partial<Record<IntegrationField, string>>> = {
  [INTEGRATION_FIELDS.MICROSOFT]: "microsoft",
  [INTEGRATION_FIELDS.SPLASH_THAT]: "splash",
};

/** For the operator, who sets it: what the field can hold. Its lists come from the system itself. */
function describeMissing(field: IntegrationField): string {
  const service = SIGNED_IN[field];
  if (service) return `The event is not connected: "connect EVENT ${service}" says where to sign in`;
  const all = Object.keys(integrationSchemas[field].definition);
  const names = all.filter((name) => !name.includes(".") && !all.includes(`${name}.$`));
  return `The event is not connected: its field "${field}" is not set. It can hold ${names.join(", ")}; a file for update-event sets it`;
}

/** The community's own connection to an outside system, with readable secrets. */
export function connectionOf<Field extends IntegrationField>(
  community: FeedCommunity,
  field: Field,
): NonNullable<FeedCommunity[Field]> {
  const connection = community[field];
  if (!connection) throw new ImporterError("Not Connected", describeMissing(field));
  return decryptAll(connection);
}

/** All columns of an adapter that fills what the system has not sent. */
export const GAPS = { isGap: (): boolean => true } as const;

/** Records with what they were made of. Without that they are as they were received. */
export const fetched = (jsonArray: readonly Readonly<Fields>[], raw: unknown = jsonArray): FetchResult => ({
  jsonArray,
  rawData: JSON.stringify(raw),
});
