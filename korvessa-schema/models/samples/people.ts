/*
 * Provides example documents and updates for people, their community profiles and their devices,
 * keyed by collection name. Person and profile draw on the same names and membership constants,
 * which in turn build on the communication settings, so a change to one constant reaches both
 * documents.
 */
import deviceSchema from "korvessa-schema/models/people/device";
import personSchema from "korvessa-schema/models/people/person";
import profileSchema from "korvessa-schema/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Most values are switches, but "meeting-reminder-time" holds a number, so code that walks these
 * entries cannot assume booleans.
 */
const all = {
  "message-private": true,
  "meeting-private": true,
  "meeting-private-membership-change": true,
  "meeting-reminder": true,
  "meeting-reminder-time": 10,
  "meeting-cancelled": false,
  "meeting-private-canceled": false,
  "gamification-achievement": true,
  lead: true,
  "virtual-tradeshow-reminder": true,
  "talk-now-missed-call": true,
};
/**
 * The email, push and bulletin parts may be partial or empty; only the all part is filled in
 * completely.
 */
const settings = { email: { disableAll: true }, push: {}, bulletin: {}, all };
/**
 * The normalized forms are typed in by hand as lower case and must be changed together with the
 * names.
 */
const names = { firstName: "Ada", normalizedFirstName: "ada", lastName: "Lee", normalizedLastName: "lee" };
/**
 * Both communicationPreferences and disabledCommunications point to the same settings object, and
 * person and profile to the same membership. Changing any of it in place would alter several
 * samples at once.
 */
const membership = {
  isVisible: true,
  externalId: "A-17",
  firstRegisteredAt: STAMPS.createdAt,
  communicationPreferences: settings,
  disabledCommunications: settings,
};

/**
 * The path "membership.communicationPreferences.all.lead" switches off one entry and leaves
 * disabledCommunications alone in a stored document. $addToSet adds "a" because it is not in
 * playerIds yet, while unreadNotificationsCount goes from 2 to 3. The device's sessionCount is a
 * string, so its update uses $set with "6"; MongoDB's $inc refuses a field that is not numeric.
 */
export const peopleSamples: Samples = {
  [COLLECTIONS_NAMES.PEOPLE]: sample(
    personSchema,
    {
      userId: ID,
      accountId: ID,
      emailHash: "0c83f57c786a0b4a39efab23731c7ebc",
      address: { street: "1 Main Street", city: "Springfield", state: "IL", zip: "62701" },
      closedHelpBoxes: ["agenda"],
      timeZone: "America/Chicago",
      membership,
      ...names,
      ...STAMPS,
    },
    { $set: { "membership.firstRegisteredAt": STAMPS.updatedAt } },
  ),
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: sample(
    profileSchema,
    {
      personId: ID,
      communityId: ID,
      credentials: "PhD",
      gender: "female",
      picture: { url: "https://files.example/ada.jpg" },
      playerIds: ["0b9a3c52-54a0-4dfa-9e14-2f5f2fdd7c6c"],
      externalProfileUrl: "https://example.org/ada",
      unreadNotificationsCount: 2,
      requestedPrivateMeetingCount: 0,
      points: 30,
      staffOrganizationId: OTHER_ID,
      isInBooth: true,
      labelsIds: [ID],
      rolesIds: [ID],
      meetingsIds: [ID],
      membership,
      ...names,
      ...STAMPS,
    },
    {
      $set: { "membership.communicationPreferences.all.lead": false, "membership.isVisible": false },
      $inc: { unreadNotificationsCount: 1 },
      $addToSet: { playerIds: "a" },
    },
  ),
  [COLLECTIONS_NAMES.PEOPLE_DEVICES]: sample(
    deviceSchema,
    { playerId: "a", deviceOS: "17.1", deviceType: "iOS", sessionCount: "5", communityId: ID },
    { $set: { sessionCount: "6" } },
  ),
};
