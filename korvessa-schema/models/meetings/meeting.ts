import { isFields } from "korvessa-platform/ejson";
import { type DocumentOf, type FieldContext, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { linkReaders } from "korvessa-schema/models/meetings/link-readers";
import dateTime from "korvessa-schema/types/date-time";
import { communityOwned, localizedDateTime, timeZone } from "korvessa-schema/types/helpers";
import { dateTimeDuration } from "korvessa-schema/types/helpers/date-time-duration";
import { flag, id, text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import { attributesSearchCache } from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { virtual } from "korvessa-schema/utils/custom";
import { withScheme } from "korvessa-schema/utils/persistence";
import { LONG_TEXT_LIMIT, MEETINGS_ZEMLO_MODE } from "korvessa-utilities/constants/meetings";
import { valuesOf } from "korvessa-utilities/constants/table";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

const amount = { type: Number, optional: true, min: 0 } as const;
const ids = { type: Array, optional: true } as const;
/** Kept by the meeting's record as memberships come, change and go. */
const counter = { type: Integer, optional: true } as const;

const personRoles = schema({
  rolesIds: Array,
  "rolesIds.$": Id,
  /** The person's place among the speakers. */
  position: { type: Number, optional: true },
});

/** The people of a meeting by their ids, with the roles that they get in it. */
export type PeopleRoles = Readonly<Record<string, DocumentOf<typeof personRoles>>>;

/** Also for values that a client has sent: only ids of people with ids of roles pass. */
export const isPeopleRoles = (value: unknown): value is PeopleRoles =>
  isFields(value) &&
  Object.entries(value).every(([person, roles]) => RegEx.Id.test(person) && personRoles.accepts(roles));

/** The meeting's counterpart at the video service. Whoever knows its addresses can enter or even host it. */
const externalWebinar = schema({
  id: { ...text, readers: "administrators" },
  zoomUserId: { ...text, readers: "administrators" },
  startUrl: { ...text, readers: linkReaders("administrators") },
  joinUrl: { ...text, readers: linkReaders("administrators") },
  /** The seats of the host account there. */
  licenseCapacity: { type: Number, optional: true },
  isStarted: flag,
  /** The capacity was raised automatically. */
  autoUpdated: flag,
});

/** Whether the start has a date or a time of day, when nobody says so: as the form, or a new meeting, has it. */
const hasStart =
  (part: "date" | "time") =>
  ({ isSet, isModifier, sibling }: FieldContext): boolean | undefined => {
    if (isSet) return undefined;
    const local = sibling("_startsAt").value;
    if (dateTime.accepts(local)) return Boolean(local[part]);
    return !isModifier && sibling("startsAt").value instanceof Date ? true : undefined;
  };

/**
 * An item of a community's agenda, private meetings and calls between members included. What members fill in
 * besides, and whether they have to, the community's own attributes of meetings say.
 */
const meetingSchema = schema(
  {
    // Searched as it stands: a longer one would take a second to store.
    name: { ...text, max: LONG_TEXT_LIMIT },
    description: text,
    pollUrl: { ...text, regEx: RegEx.Url, autoValue: withScheme },
    /** The meeting's id in an outside system. */
    externalId: text,
    labelsIds: ids,
    "labelsIds.$": Id,
    filesIds: ids,
    "filesIds.$": Id,
    /** Who presents the meeting. */
    organizationIds: ids,
    "organizationIds.$": Id,
    /** The permission roles that the meeting stands for. */
    rolesIds: ids,
    "rolesIds.$": Id,
    qrCodeUrl: text,

    /** In minutes. */
    duration: amount,
    locationId: id,
    /** A location, or the name of a new one. */
    _locationIdOrName: { ...text, ...virtual() },

    isPrivate: flag,
    isTalkNow: flag,
    isTradeShow: flag,
    /** An organisation's booth in the trade show that is its parent. */
    isChildTradeShow: flag,
    parentId: id,
    isPoster: flag,
    /** Stands in every member's agenda. */
    mandatory: flag,
    isRestricted: flag,
    isDryRun: flag,
    canceledAt: { type: Date, optional: true },

    capacity: amount,
    enabledForWaitList: flag,
    membershipsCount: counter,
    checkInsCount: counter,
    checkOutsCount: counter,
    waitListCount: counter,
    ceuCredit: amount,

    /** Held live at the video service. */
    enabledForZEMLO: flag,
    meetingZEMLOMode: { ...text, allowedValues: valuesOf(MEETINGS_ZEMLO_MODE) },
    enabledForAutoRecord: flag,
    externalWebinar: { type: externalWebinar, optional: true },
    /** Allows a write to change `externalWebinar`. */
    _updatingZemloData: { ...flag, ...virtual() },
    tradeShowData: { type: schema({ lastJobId: text }), optional: true, readers: "administrators" },
    /** Shows videos that were recorded before. */
    enabledForVirtualVideos: flag,
    releaseVideoOnStart: flag,
    publishRecording: flag,
    isChatDisabled: flag,
    /** Lists speakers by `position` instead of by name. */
    displaySpeakersOrderEntered: flag,

    _peopleRoles: {
      type: Object,
      blackbox: true,
      optional: true,
      custom: ({ value }) => (value === undefined || isPeopleRoles(value) ? undefined : "notAllowed"),
      ...virtual(),
    },
  },
  "everyone",
)
  .extend(localizedDateTime("startsAt", { optional: true }))
  .extend(timeZone("_timeZone", { optional: true, virtual: true }))
  .extend(dateTimeDuration("_endsAt", { override: true }))
  .extend(
    schema({
      hasStartDate: { ...flag, autoValue: hasStart("date") },
      hasStartTime: { ...flag, autoValue: hasStart("time") },
    }),
  )
  .extend(attributesSearchCache)
  .extend(sampleData)
  .extend(timestamps)
  .extend(removable)
  .extend(communityOwned());

export type Meeting = DocumentOf<typeof meetingSchema>;

export default meetingSchema;
