/*
 * Assembles example documents and updates for meetings and the collections around them:
 * memberships, roles, calendars, time slot sets, credits and meeting requests. Two fixed times and
 * a common set of ownership fields feed the documents, so their dates agree. The entries are keyed
 * by collection name, and sample makes the compiler check each document against its schema's type,
 * but not the modifier, whose type knows nothing of the document.
 */
import calendarSchema from "korvessa-schema/models/meetings/calendar";
import { ceuCreditSchema } from "korvessa-schema/models/meetings/ceu-credit";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import roleSchema from "korvessa-schema/models/meetings/role";
import { timeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";
import wantToMeetSchema from "korvessa-schema/models/meetings/want-to-meet";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Also serves as canceledAt and checkedInAt in the updates, where it is merely a valid date.
 */
const startsAt = new Date("2030-05-01T09:00Z");
/**
 * Must stay in step with startsAt and the meeting's duration: 09:00 plus 60 minutes is 10:00. It
 * is written out, not calculated, so changing one of the three means changing another.
 */
const endsAt = new Date("2030-05-01T10:00Z");
/**
 * Community and stamps for the seven documents below, spread in last.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * The webinar number 987 recurs in the meeting's id and links and in the membership's links, so
 * change it in all of them together. Renaming the role leaves its key "speaker" as it was. The
 * calendar update replaces the whole empty privateMeetingsDays list with one entry. In the last
 * sample the requester is ID and the requestee OTHER_ID, which keeps the two sides
 * distinguishable.
 */
export const meetingsSamples: Samples = {
  [COLLECTIONS_NAMES.MEETINGS]: sample(
    meetingSchema,
    {
      name: "Opening",
      description: "<p>Welcome</p>",
      startsAt,
      duration: 60,
      _endsAt: endsAt,
      hasStartDate: true,
      hasStartTime: true,
      locationId: ID,
      labelsIds: [ID],
      capacity: 300,
      enabledForZEMLO: true,
      meetingZEMLOMode: "WEBINAR",
      externalWebinar: { id: "987", startUrl: "https://a.zoom.us/s/987", joinUrl: "https://a.zoom.us/j/987" },
      ...owned,
    },
    { $set: { canceledAt: startsAt }, $inc: { membershipsCount: -1 } },
  ),
  [COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS]: sample(
    membershipSchema,
    {
      isVisible: true,
      meetingId: ID,
      personId: ID,
      rolesIds: [ID],
      externalWebinar: {
        joinUrl: "https://a.zoom.us/j/987?pwd=1",
        joinUrlWeb: "https://a.zoom.us/wc/987/join?pwd=1",
      },
      ...owned,
    },
    { $set: { checkedInAt: startsAt, checkedInByPersonId: OTHER_ID } },
  ),
  [COLLECTIONS_NAMES.MEETINGS_ROLES]: sample(
    roleSchema,
    { name: "Speaker", key: "speaker", isSystem: false, labelId: ID, ...owned },
    { $set: { name: "Lecturer", hideOnCards: true } },
  ),
  [COLLECTIONS_NAMES.MEETINGS_CALENDARS]: sample(
    calendarSchema,
    {
      publicMeetingsDays: [{ startsAt, endsAt, count: 3 }],
      privateMeetingsDays: [],
      timeZone: "Europe/Berlin",
      ...owned,
    },
    { $set: { privateMeetingsDays: [{ startsAt, endsAt }] } },
  ),
  [COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS]: sample(
    timeSlotSet,
    { name: "Morning", startsAt, endsAt, duration: 15, breakDuration: 5, locationsIds: [ID], ...owned },
    { $set: { duration: 30 } },
  ),
  [COLLECTIONS_NAMES.CEU_CREDITS]: sample(
    ceuCreditSchema,
    { credits: 1.5, personId: ID, meetingId: ID, ...owned },
    { $set: { credits: 2 } },
  ),
  [COLLECTIONS_NAMES.WANT_TO_MEET]: sample(
    wantToMeetSchema,
    {
      order: 0,
      requesterId: ID,
      requesterType: "PERSON",
      requesteeId: OTHER_ID,
      requesteeType: "ORGANIZATION",
      ...owned,
    },
    { $set: { order: 1, meetingId: ID } },
  ),
};
