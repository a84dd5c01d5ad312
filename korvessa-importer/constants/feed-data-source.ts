/*
 * Brings all data sources of a feed into one table and derives from it how their settings are read
 * and which data models they offer. Sources without an adapter are listed here by hand, while
 * those with one get their row from their integration. Both kinds become a row of a descriptor and
 * model names, and the two exported records are cut from these rows once, when the module loads. A
 * new source therefore needs a row or an integration, and no change to the records.
 */
import {
  BIZZABO_DATE_TIME_FORMAT,
  CADMIUM_DATE_TIME_FORMAT,
  CERTAIN_DATE_TIME_FORMAT,
  ESHOW_DATE_TIME_FORMAT,
  HUBB_DATE_TIME_FORMAT,
  JIFFLENOW_DATE_TIME_FORMAT,
} from "korvessa-importer/constants/date-time-formats";
import { type Integration, INTEGRATIONS } from "korvessa-importer/constants/integrations";
import { API_ADDRESS } from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import { type Fields, isFields } from "korvessa-platform/ejson";
import {
  FEED_DATA_SOURCE_NAMES,
  FEED_SETTINGS_FIELDS,
  type FeedDataSource,
  type FeedSettingsField,
  INTEGRATION_FIELDS,
} from "korvessa-utilities/constants/data-feeds";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import { keysOf, type ValueOf } from "korvessa-utilities/constants/table";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

export * from "korvessa-importer/constants/date-time-formats";
export { INTEGRATIONS };

const integrations = (): Integration[] => Object.values(INTEGRATIONS);

/**
 * Gives the first match, so slugs have to be unique among the integrations.
 */
export const getIntegrationBySlug = (slug: string): Integration | undefined =>
  integrations().find((each) => each.slug === slug);

/**
 * The key is the name under which the integration also stands in the tables below.
 */
export const getIntegrationByKey = (key: string): Integration | undefined =>
  integrations().find((each) => each.key === key);

type DataModelName = ValueOf<typeof DATA_MODEL_NAMES>;

/** How a data source keeps the settings of a feed, and writes its dates. */
export type FeedDescriptor = Readonly<{
  /**
   * The field of the feed in which the settings for this source lie.
   */
  settingsFieldName: FeedSettingsField;
  /** What the feed has set, over what holds for the source. */
  getSettings: (feedInfo?: Readonly<Fields>) => Fields;
  dateTimeFormat?: string | undefined;
  /** The field of the community's own connection. */
  name?: string;
}>;

type Options = Readonly<{ dateTimeFormat?: string | undefined; defaults?: Readonly<Fields>; name?: string }>;

/**
 * The defaults are taken out of the options and can be seen only through `getSettings`; the other
 * options become fields of the descriptor, and one that is not given is simply absent.
 */
function describe(
  settingsFieldName: FeedSettingsField,
  { defaults = {}, ...others }: Options = {},
): FeedDescriptor {
  // The merge is shallow and makes a new object each time. With the default `isUpdateEnabled:
  // true`, a feed that has set `{ isUpdateEnabled: false, eventId: "7" }` gets exactly these two
  // values; a nested object would replace the default one whole.
  const getSettings = (feedInfo: Readonly<Fields> = {}): Fields => {
    // A feed may have nothing in this field, or something that is not an object. `isFields` then
    // gives false, which spreads to nothing, and the defaults remain.
    const given = feedInfo[settingsFieldName];
    return { ...defaults, ...(isFields(given) && given) };
  };
  return { settingsFieldName, getSettings, ...others };
}

const { AGENDA, AGENDA_PARENTS, ORGANIZATIONS, PEOPLE, PRIVATE_MEETINGS } = DATA_MODEL_NAMES;

/**
 * One descriptor for two sources, so a change here reaches both. Its default address is worked out
 * once, at loading.
 */
const cadmium = describe(FEED_SETTINGS_FIELDS.CADMIUM, {
  defaults: {
    eventWebsite: serviceAddress("cadmium", API_ADDRESS),
  },
  dateTimeFormat: CADMIUM_DATE_TIME_FORMAT,
});

/**
 * The descriptor must come first, since the records below take rows apart by position.
 */
type Row = readonly [FeedDescriptor, ...DataModelName[]];

/** Sources that the import reads without an adapter: their descriptor, and the data models that they offer. */
const SOURCES = {
  CADMIUM: [cadmium, PEOPLE, AGENDA, AGENDA_PARENTS],
  CADMIUM_DRAVELO: [cadmium, PEOPLE, AGENDA, AGENDA_PARENTS],
  CDS: [describe(FEED_SETTINGS_FIELDS.CDS), PEOPLE],
  CVENT: [describe(FEED_SETTINGS_FIELDS.CVENT, { defaults: { isUpdateEnabled: true } }), PEOPLE, AGENDA],
  HUBB: [describe(FEED_SETTINGS_FIELDS.HUBB, { dateTimeFormat: HUBB_DATE_TIME_FORMAT }), AGENDA],
  JIFFLENOW: [
    describe(FEED_SETTINGS_FIELDS.JIFFLENOW, {
      dateTimeFormat: JIFFLENOW_DATE_TIME_FORMAT,
      name: INTEGRATION_FIELDS.JIFFLENOW,
    }),
    PRIVATE_MEETINGS,
  ],
  REGFOX: [describe(FEED_SETTINGS_FIELDS.REGFOX), PEOPLE],
  UNIVERSE: [describe(FEED_SETTINGS_FIELDS.UNIVERSE), PEOPLE],
  XML: [describe(FEED_SETTINGS_FIELDS.XML), PEOPLE, AGENDA, ORGANIZATIONS],
  A2Z: [describe(FEED_SETTINGS_FIELDS.A2Z), ORGANIZATIONS],
  CERTAIN: [
    describe(FEED_SETTINGS_FIELDS.CERTAIN, { dateTimeFormat: CERTAIN_DATE_TIME_FORMAT }),
    PEOPLE,
    AGENDA,
    PRIVATE_MEETINGS,
  ],
  BIZZABO: [describe(FEED_SETTINGS_FIELDS.BIZZABO, { dateTimeFormat: BIZZABO_DATE_TIME_FORMAT }), PEOPLE],
  ESHOW: [
    describe(FEED_SETTINGS_FIELDS.ESHOW, { dateTimeFormat: ESHOW_DATE_TIME_FORMAT }),
    PEOPLE,
    AGENDA,
    ORGANIZATIONS,
  ],
} satisfies Partial<Record<keyof typeof FEED_DATA_SOURCE_NAMES, Row>>;

/**
 * Integrations share one settings field, unlike the sources above. The models offered are the keys
 * of the fetchers, so adding a fetcher is enough to offer its model.
 */
const rowOf = ({ dateFormat, dataFetchers }: Integration): Row => [
  describe(FEED_SETTINGS_FIELDS.INTEGRATION, { dateTimeFormat: dateFormat }),
  ...keysOf(dataFetchers),
];

/** All sources by the name that a feed stores. What has an adapter is read by it. */
const rows = new Map<FeedDataSource, Row>([
  ...keysOf(SOURCES).map((name): [FeedDataSource, Row] => [FEED_DATA_SOURCE_NAMES[name], SOURCES[name]]),
  ...integrations().map((each): [FeedDataSource, Row] => [each.key, rowOf(each)]),
]);

/**
 * A source without a row gives undefined, which the type makes callers deal with. Where a name
 * stands in both lists, the integration's row has replaced the other, because a `Map` keeps the
 * last value given for a key.
 */
export const FEED_DATA_SOURCE_NAMES_CONFIG: Readonly<Partial<Record<FeedDataSource, FeedDescriptor>>> =
  Object.fromEntries([...rows].map(([key, [descriptor]]) => [key, descriptor]));

/**
 * Key and text are the same name, so renaming a model changes the stored choice along with the
 * label.
 */
export type DataModelOption = Readonly<{ key: DataModelName; text: DataModelName }>;

/** The data models among which an administrator chooses for a feed. */
export const DATA_MODEL_OPTIONS_BY_FEED_DATA_SOURCE: Readonly<
  Partial<Record<FeedDataSource, readonly DataModelOption[]>>
> = Object.fromEntries(
  [...rows].map(([key, [, ...names]]) => [key, names.map((name) => ({ key: name, text: name }))]),
);
