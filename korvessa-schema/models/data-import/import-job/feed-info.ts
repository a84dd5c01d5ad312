/*
 * Describes the source of a job's data together with the settings needed to reach it. Settings of
 * a known form get their own schema; the remaining settings fields accept any keys, with
 * encryption added at the names that the integration schemas hide from everybody. The feed schema
 * is built while the module loads and calls `getIntegrationSchema` at once, so `typedSettings`,
 * `freeSettings` and `CREDENTIALS` must be defined above it. On phones the settings are left out,
 * but the basic fields of the feed stay.
 */
import { integrationSchemas } from "korvessa-schema/models/communities/integrations";
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { exceptOnPhones } from "korvessa-schema/models/data-import/common/except-on-phones";
import cadmiumFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/cadmium-feed-settings";
import eventbriteFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/eventbrite-feed-settings";
import salesforceFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/salesforce-feed-settings";
import xmlFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/xml-feed-settings";
import yourMembershipFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/your-membership-feed-settings";
import { type Definition, schema } from "korvessa-platform/schema/schema";
import { sameFields } from "korvessa-schema/utils/same-fields";
import {
  ALL_FEED_DATA_SOURCES,
  FEED_SETTINGS_FIELDS,
  type FeedSettingsField,
} from "korvessa-utilities/constants/data-feeds";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * Applies to each settings field as a whole, so user names and addresses in it are withheld from
 * readers along with the credentials.
 */
const hidden = { optional: true, readers: "nobody" } as const;

const typedSettings = {
  eventbriteFeedSettings: { type: eventbriteFeedSettingsSchema, ...hidden },
  yourmembershipFeedSettings: { type: yourMembershipFeedSettingsSchema, ...hidden },
  xmlFeedSettings: { type: xmlFeedSettingsSchema, ...hidden },
  salesforceFeedSettings: { type: salesforceFeedSettingsSchema, ...hidden },
  cadmiumFeedSettings: { type: cadmiumFeedSettingsSchema, ...hidden },
} as const;

const freeSettings = { type: Object, blackbox: true, ...hidden } as const;
type FreeSettings = {
  /**
   * A field that gets an entry in `typedSettings` drops out of this type, just as the filter in
   * `describeFreeSettings` drops it at run time.
   */
  readonly [Field in Exclude<FeedSettingsField, keyof typeof typedSettings>]: typeof freeSettings;
};

/** The names under which outside systems get what nobody else may know. */
export const CREDENTIALS: ReadonlySet<string> = new Set(
  Object.values(integrationSchemas).flatMap(({ definition }) =>
    Object.keys(definition).filter((name) => {
      const field = definition[name];
      // A field in shorthand, such as `eventId: String`, holds a function and is passed over. A
      // new credential joins the set only if its definition says `readers: "nobody"`.
      return typeof field === "object" && "readers" in field && field.readers === "nobody";
    }),
  ),
);

/** Settings of any form, in which credentials are stored as safely as in those whose form is known. */
function describeFreeSettings(): FreeSettings;
function describeFreeSettings(): Definition {
  // Without this filter a typed field would also get dotted credential entries, which the later
  // spread of `typedSettings` would not replace.
  const fields = valuesOf(FEED_SETTINGS_FIELDS).filter((field) => !Object.hasOwn(typedSettings, field));
  // Pairs every free field with every credential name, giving paths such as
  // `dataFeedSettings.accessToken`; two fields and three names would make six.
  const credentials = fields.flatMap((field) => [...CREDENTIALS].map((name) => `${field}.${name}`));
  // The blackbox entries let unknown keys through, and the dotted entries beside them single out
  // the keys to encrypt.
  return { ...sameFields(fields, freeSettings), ...sameFields(credentials, credential) };
}

/** The settings of the feed, in a field that depends on its source. */
export const getIntegrationSchema = () => exceptOnPhones({ ...describeFreeSettings(), ...typedSettings });

/** Where a job fetches its data from. */
const feedInfoSchema = schema({
  name: String,
  dataSource: { type: String, allowedValues: ALL_FEED_DATA_SOURCES },
  /** The feed runs by itself again and again. */
  active: Boolean,
  lastImportedAt: { type: Date, optional: true },
  lastImportedHash: { type: String, optional: true },
  personId: { type: String, optional: true },
  ...getIntegrationSchema(),
});

export default feedInfoSchema;
