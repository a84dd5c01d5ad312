/*
 * Gathers the store ids, credentials, texts and images for a community's apps in one record, with
 * the larger groups nested as schemas of their own. Administrators are the default readers; the
 * app icon and the community id are opened to everyone here, and the app's name is opened inside
 * the general information. A field added to this record therefore stays with administrators unless
 * it names other readers.
 */
import { change, type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { list, text } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import appleAccountInfoSchema from "./apple-account-info";
import customerCredentialsSchema from "./customer-credentials";
import generalInfoSchema from "./general-info";
import pushNotificationsSchema from "./push-notifications";
import reviewInfoSchema from "./review-info";
import screenshotSchema from "./screenshot";
import screenshotUrlSchema from "./screenshot-url";
import versionInfoSchema from "./version-info";

/**
 * Shared by the two product ids. It has no default, so an id that was not given stays absent
 * instead of turning into 0.
 */
const count = { type: Number, optional: true } as const;

/** What it takes to produce and publish a community's phone apps. Pages show their icon and name. */
const buildMetadataSchema = schema(
  {
    appBundleId: text,
    appleBundleId: text,
    appleItunesAppId: text,
    googlePlayAppId: text,
    useCustomerCredentialsForIosApp: { type: Boolean, optional: true },
    customerCredentials: { type: customerCredentialsSchema, optional: true },
    versionInfo: { type: versionInfoSchema, optional: true },
    generalInfo: { type: generalInfoSchema, optional: true },
    reviewInfo: { type: reviewInfoSchema, optional: true },
    appleAccountInfo: { type: appleAccountInfoSchema, optional: true },
    pushNotifications: { type: pushNotificationsSchema, optional: true },
    screenshotUrls: list,
    "screenshotUrls.$": screenshotUrlSchema,
    screenshots: list,
    "screenshots.$": screenshotSchema,
    appleProductId: count,
    googleProductId: count,
    googleAccountId: text,
    appleAccountId: text,
  },
  "administrators",
)
  .extend(hasOne("appIcon", { optional: true, readers: "everyone" }))
  .extend(hasOne("splashScreen", { optional: true }))
  .extend(timestamps)
  .extend(change(communityOwned(), { communityId: { readers: "everyone" } }));

/**
 * Derived from the schema, so it follows when the fields above change.
 */
export type BuildMetadata = DocumentOf<typeof buildMetadataSchema>;

export default buildMetadataSchema;
