import { EventDatesSchema } from "korvessa-schema/models/communities/event";
import { integrationSchemas } from "korvessa-schema/models/communities/integrations";
import { oAuthProviderSchema } from "korvessa-schema/models/communities/oauth/provider";
import { gameSchema } from "korvessa-schema/models/games/game";
import { change, type DocumentOf, Id, Integer, schema, type Schema } from "korvessa-platform/schema/schema";
import countsInvalidatable from "korvessa-schema/types/counts-invalidatable";
import dateTime from "korvessa-schema/types/date-time";
import { fileSchema } from "korvessa-schema/types/file";
import { accountOwned, timeZone } from "korvessa-schema/types/helpers";
import { dateInterval } from "korvessa-schema/types/helpers/interval";
import { date, flag, text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";
import { sameFields } from "korvessa-schema/utils/same-fields";
import { secret } from "korvessa-schema/utils/secret";
import { TimeFormat, TimeFormatWithZone } from "korvessa-utilities/common/date-time/time-format";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { ALL_COMMUNITY_TYPES_VALUES, COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { METRICS_KINDS } from "korvessa-utilities/constants/metrics";
import { REMINDER_TIMES } from "korvessa-utilities/constants/notifications";
import { PERMISSIONS_MODES } from "korvessa-utilities/constants/permission-modes";
import { CRUD } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";

export {
  COMMUNITY_CHECK_IN_FIELDS,
  COMMUNITY_SECURITY_FIELDS,
} from "korvessa-utilities/constants/community-fields";

/** Of use to those who run the event, and no business of its visitors. */
const internal = { readers: "administrators" } as const;

const customFont = fileSchema.extend(schema({ name: text }));

/** A key by which an outside program reaches the community. */
const apiKey = schema({
  token: { type: String, ...secret() },
  scope: text,
  can: Array,
  "can.$": { type: String, allowedValues: valuesOf(CRUD) },
});

type Hidden<Schemas> = {
  readonly [Field in keyof Schemas]: Readonly<{ type: Schemas[Field]; optional: true; readers: "nobody" }>;
};

function hidden<Schemas extends Readonly<Record<string, Schema<object>>>>(schemas: Schemas): Hidden<Schemas>;
function hidden(schemas: Readonly<Record<string, Schema<object>>>): Hidden<typeof schemas> {
  return Object.fromEntries(
    Object.entries(schemas).map(([field, type]) => [field, { type, optional: true, readers: "nobody" }]),
  );
}

/** An event of an account, or the container in which the account lists its events. */
const communitySchema = schema(
  {
    type: {
      type: String,
      optional: true,
      allowedValues: ALL_COMMUNITY_TYPES_VALUES,
      defaultValue: COMMUNITY_TYPES.EVENT.value,
    },
    /** The event is offered where the account's events are listed. */
    visibleOnContainer: flag,
    /** A trial that is left out of lists and figures. */
    isSandbox: flag,
    happinessOwnerId: { ...text, ...internal },

    name: text,
    /** The first part of the host name under which the event is reached. */
    slug: { ...text, regEx: /^[a-z0-9-]+$/i },
    /** The host name; the account may bring one of its own. */
    domain: { ...text, regEx: /^[^\s/?#@]+$/ },
    websiteEnabled: flag,
    description: text,
    keywords: text,
    location: text,
    disabledAt: date,
    /** Where visitors and administrators of a disabled community are sent. */
    rerouteUrl: text,
    rerouteAdminUrl: text,
    qrCodeUrl: text,

    useAttendeeTimeZone: flag,
    isUSDateFormat: flag,
    timeFormat: { ...text, allowedValues: [...valuesOf(TimeFormat), ...valuesOf(TimeFormatWithZone)] },
    ...dateInterval("privateMeetingsStartsAt", "privateMeetingsEndsAt"),
    _privateMeetingsStartsAt: { type: dateTime, optional: true, ...virtual() },
    _privateMeetingsEndsAt: { type: dateTime, optional: true, ...virtual() },

    theme: { ...text, allowedValues: valuesOf(THEMES), defaultValue: THEMES.GREENCON },
    globalStyleSettingId: { ...Id, optional: true },
    customFonts: { type: Array, optional: true },
    "customFonts.$": customFont,
    customFont: { type: customFont, optional: true },

    isSsoEnabled: flag,
    /** A key of the table of strategies. With any other text members sign in here. */
    ssoStrategy: text,
    oAuthProvider: { type: oAuthProviderSchema, optional: true },
    signInUrl: text,
    signOutUrl: text,
    signInLabel: text,
    signOutLabel: text,
    signInRequiredMessage: text,
    signInReturnUrlParameterName: text,
    signOutReturnUrlParameterName: text,

    isSignUpEnabled: flag,
    /** Who signs up has to know it. */
    signUpAccessCode: { ...text, readers: "nobody" },
    signUpCampaignTemplateId: { ...Id, optional: true, ...internal },
    /** The system's messages for which there was a template, by name: one that is missing now was removed on purpose. */
    systemCampaigns: { type: Array, optional: true, readers: "nobody" },
    "systemCampaigns.$": String,
    isEmailChangeAllowed: flag,
    peopleProfileDefaults: { type: schema({ isVisible: flag }), optional: true, ...internal },
    /** Personal data in links to outside pages are encrypted under the key that those pages have too. */
    tokenEncryptionEnabled: flag,
    tokenEncryptionKey: { ...text, ...secret() },

    fromName: text,
    fromEmail: { ...text, ...internal },
    replyToEmail: { ...text, ...internal },
    isPrivateMeetingsReminderEnabled: flag,
    isPublicMeetingsReminderEnabled: flag,
    hasSentEndOfEventSurvey: { ...flag, ...internal },
    gaWebPropertyId: text,
    gaPrimaryDomain: text,

    preferNativeClientForWebinars: flag,
    preferNativeClientForGroupMeetings: flag,
    preferNativeClientForPrivateMeetings: flag,
    preferNativeClientForTalkNow: flag,
    enableTradeShowByOrganization: flag,
    disallowPrivateMeetingCustomLocations: flag,
    disallowPrivateMeetingReservableLocations: flag,
    sortMeetingsInTimeBlockByTrack: flag,
    displaySpeakersInOrderEntered: flag,
    allowMaterialUploadBySpeakers: flag,
    allowVirtualVideoUploadBySpeakers: flag,
    isAgendaCheckInEnabled: flag,
    isEventCheckInEnabled: flag,
    restrictContentAfterMeeting: flag,
    hasMeetingWithCeuCredit: flag,
    /** Seconds for which an unanswered call keeps a staff member busy. */
    talkNowStaffWaitPeriod: { type: Number, optional: true, min: 0 },
    allowWantToMeetOtherAttendees: flag,
    allowWantToMeetOrganizations: flag,
    isAppExportAllowed: flag,
    gameSettings: { type: gameSchema, optional: true },

    features: { type: Array, optional: true },
    "features.$": { type: String, allowedValues: ALL_COMMUNITY_FEATURES_VALUES },
    permissionsMode: {
      ...text,
      allowedValues: valuesOf(PERMISSIONS_MODES),
      defaultValue: PERMISSIONS_MODES.SEMI_PRIVATE,
    },
    isPermissionsCustomized: { ...flag, ...internal },

    hasLaunched: flag,
    launchedDate: date,
    launchedByUserId: { ...text, ...internal },
    /** The default pages are still being built. */
    isCreatingTemplate: flag,
    profilesCount: { type: Integer, optional: true },
    /** Minutes of videos that were scheduled to play by themselves. */
    autoplayUsage: { type: Number, optional: true, ...internal },
    lastMetricsRequest: { ...date, ...internal },
    isUpdatingMetrics: { ...flag, ...internal },
    lastMetricsError: { ...text, ...internal },
    ...sameFields(
      valuesOf(METRICS_KINDS).map(({ lastMetricsUpdateField }) => lastMetricsUpdateField),
      { ...date, ...internal },
    ),
    supportLink: text,
    hideSupportLink: flag,
    openInNewTab: flag,

    apiKeys: { type: Array, optional: true, readers: "nobody" },
    "apiKeys.$": apiKey,
    /** The outside systems that hear of changes, by the names of their data sources. */
    dataFeedIntegrations: { type: Array, optional: true, ...internal },
    "dataFeedIntegrations.$": String,
    ...hidden(integrationSchemas),
  },
  "everyone",
)
  .extend(EventDatesSchema)
  .extend(timeZone("timeZone", { optional: true }))
  .extend(hasOne("logoImage", { optional: true }))
  .extend(hasOne("printLogoImage", { optional: true }))
  .extend(hasOne("faviconImage", { optional: true }))
  .extend(hasOne("nativeIcon", { optional: true }))
  .extend(hasOne("nativeScreen", { optional: true }))
  .extend(hasOne("emailLogoImage", { optional: true }))
  .extend(hasOne("eventPickerBannerImage", { optional: true }))
  .extend(hasOne("talkNowRingtone", { optional: true }))
  .extend(hasOne("mainLayout", { optional: true }))
  // The entries name the person who looks after the account, with the e-mail address.
  .extend(change(searchCache, { _searchCache: internal }))
  .extend(timestamps)
  .extend(removable)
  .extend(countsInvalidatable)
  .extend(accountOwned());

export type Community = DocumentOf<typeof communitySchema>;

export default communitySchema;

type Fields = readonly (keyof Community)[];

/** How people come in and what they may do: copied as a whole from one event to the next, as the groups below. */
export const COMMUNITY_BASICS_FIELDS = Object.freeze([
  "isSignUpEnabled",
  "signUpAccessCode",
  "isEmailChangeAllowed",
  "displaySpeakersInOrderEntered",
  "allowWantToMeetOtherAttendees",
  "allowWantToMeetOrganizations",
  "isAppExportAllowed",
] as const satisfies Fields);

export const COMMUNITY_COMMUNICATION_FIELDS = Object.freeze([
  "fromName",
  "fromEmail",
  "replyToEmail",
  "isPrivateMeetingsReminderEnabled",
  "isPublicMeetingsReminderEnabled",
] as const satisfies Fields);

export const COMMUNITY_META_FIELDS = Object.freeze([
  "description",
  "keywords",
  "gaWebPropertyId",
  "gaPrimaryDomain",
] as const satisfies Fields);

/** Signing in through an outside service. */
export const COMMUNITY_API_FIELDS = Object.freeze([
  "isSsoEnabled",
  "ssoStrategy",
  "oAuthProvider",
  "signInUrl",
  "signOutUrl",
  "signInLabel",
  "signOutLabel",
  "signInRequiredMessage",
  "signInReturnUrlParameterName",
  "signOutReturnUrlParameterName",
] as const satisfies Fields);

/** How far ahead is looked for meetings of which somebody may want to be reminded. */
export const MAX_REMINDER_MINUTES_BEFORE_MEETING_START = REMINDER_TIMES.MAX;
