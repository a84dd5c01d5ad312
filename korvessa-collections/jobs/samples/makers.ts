/*
 * Makes up sample content for an event and stores it through the collections, under ids that the
 * caller chooses. The makers build on one another through what is stored: organisations and
 * sessions pick a label, and sessions a room, from the community's documents, so labels and rooms
 * have to be there first to be used. Speakers and listeners come in as lists of people's ids.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type Community from "korvessa-collections/models/communities/community";
import { ProfilePhoto } from "korvessa-collections/obj-factories/images/samples/images";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import GENDERS from "korvessa-utilities/constants/genders";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { companyName, productName } from "korvessa-utilities/fake-data/companies";
import { color, email } from "korvessa-utilities/fake-data/internet";
import { loremParagraph, loremWord, loremWords } from "korvessa-utilities/fake-data/lorem";
import {
  credentials,
  firstNameFemale,
  firstNameMale,
  jobTitle,
  lastName,
} from "korvessa-utilities/fake-data/names";
import { random, sample, sampleSize, upperFirst } from "korvessa-vendor/lodash";

const {
  LABELS,
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  ORGANIZATIONS,
  ORGANIZATIONS_PROFILES,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
  USERS,
} = COLLECTIONS_NAMES;

const ROOMS = [
  "Auditorium",
  "Ballroom",
  "Gallery",
  "Hall",
  "Library",
  "Lounge",
  "Pavilion",
  "Studio",
  "Terrace",
];
const FIRST_HOUR = 9;
/**
 * The drawn hour is 9 plus 0 to 7, so with the half hours sessions start between 9:00 and 16:30.
 */
const HOURS = 8;

const isSample = true;

/**
 * `communityId` is spread in last, so a caller's selector cannot reach into another community.
 */
const documentsOf = (name: string, communityId: string, selector = {}): Document[] =>
  getCollection(name).table.find({ selector: { ...selector, communityId, removedAt: null } });

export function makeLabel(
  _id: string,
  { communityId, labelSetId }: Record<"communityId" | "labelSetId", string>,
): void {
  // The label copies this name from its set, and someLabels later finds it by that name.
  const collectionName = getCollection(COLLECTIONS_NAMES.LABEL_SETS).findOne(labelSetId)?.collectionName;
  if (!collectionName) throw new Error(`There is no label set "${labelSetId}" for samples`);
  const label = { communityId, labelSetId, collectionName, name: upperFirst(loremWord()), color: color() };
  getCollection(LABELS).insert({ ...label, _id, isSample });
}

/** Their addresses exist nowhere. */
export function makePerson(_id: string, { _id: communityId, accountId, theme }: Community): void {
  // Drawn once for both first name and photo, so that the two match.
  const gender = sample([GENDERS.MALE, GENDERS.FEMALE]);
  const firstName = gender === GENDERS.MALE ? firstNameMale() : firstNameFemale();
  const names = { firstName, lastName: lastName() };
  const { url } = ProfilePhoto.build({}, { theme, gender });
  // The id is worked into the last name that the address is made from, which keeps namesakes
  // apart.
  getCollection(USERS).findOrCreatePersonProfile(
    { accountId, communityId, isSample, email: email({ ...names, lastName: `${names.lastName} ${_id}` }) },
    {
      _id,
      ...names,
      credentials: credentials(),
      title: jobTitle(),
      companyName: companyName(),
      picture: { url },
      membership: { isVisible: true, firstRegisteredAt: new Date() },
    },
    names,
  );
}

export function makeLocation(_id: string, { _id: communityId }: Community): void {
  // Between 10 and 200 seats, in steps of ten.
  const room = { name: `${lastName()} ${sample(ROOMS)}`, capacity: random(1, 20) * 10 };
  getCollection(RESOURCES_LOCATIONS).insert({ ...room, _id, communityId, isSample });
}

/**
 * Gives one id at most, and an empty list when there is no label for the collection.
 */
const someLabels = (communityId: string, collectionName: string): string[] =>
  sampleSize(documentsOf(LABELS, communityId, { collectionName }), 1).map(({ _id }) => _id);

export function makeOrganization(_id: string, { _id: communityId, accountId }: Community): void {
  const about = {
    name: companyName(),
    description: `<p>${productName()}. ${loremParagraph()}</p>`,
    isSample,
  };
  const organizationId = getCollection(ORGANIZATIONS).insert({ ...about, accountId });
  const labelsIds = someLabels(communityId, ORGANIZATIONS_PROFILES);
  const profile = { communityId, organizationId, labelsIds, membership: { isVisible: true } };
  // The given id goes to the profile; the organisation itself has the one that its insert
  // returned.
  getCollection(ORGANIZATIONS_PROFILES).insert({ ...about, ...profile, _id });
}

type Range = Readonly<{ min: number; max: number }>;

export type Attendance = Readonly<{
  limit: number;
  roles: Readonly<{ membersRange: Range; otherMembersRange: Range }>;
}>;

/** Sessions differ in size, but each has the same whenever it is asked. */
const sizeIn = ({ min, max }: Range, index: number): number => min + (index % Math.max(1, max - min + 1));

/** How many speak in a session, and how many listen. */
export function sizesOf(
  index: number,
  { limit, roles }: Attendance,
): Readonly<{ speakers: number; audience: number }> {
  // Speakers take their share of the limit first. With a limit of 5, 1 to 3 speakers and 4 to 6
  // listeners, index 4 gives 1 + 4 % 3 = 2 speakers, and 4 + 4 % 3 = 5 listeners are cut to 3.
  const speakers = Math.min(limit, sizeIn(roles.otherMembersRange, index));
  return { speakers, audience: Math.min(limit - speakers, sizeIn(roles.membersRange, index)) };
}

/** On one of the event's days, while people are up. */
function drawStart({ startsAt, endsAt, timeZone }: Community): Date {
  const opening = moment(startsAt ?? new Date()).tz(timeZone ?? "UTC");
  // Counts whole days only: from Monday 18:00 to Wednesday 9:00 is one, so Monday or Tuesday is
  // drawn. Without an end the first day is used.
  const days = endsAt ? Math.max(0, moment(endsAt).diff(opening, "days")) : 0;
  const start = opening
    .clone()
    .startOf("day")
    .add(random(0, days), "days")
    .hour(FIRST_HOUR + random(0, HOURS - 1))
    .minute(sample([0, 30]));
  // On the first day the draw can fall before the opening: 10:30 becomes 14:00 if the event opens
  // then.
  return (start.isBefore(opening) ? opening : start).toDate();
}

/** The people who were made up under these ids. */
export const findSamplePeople = (communityId: string, ids: readonly string[]): string[] =>
  documentsOf(PEOPLE_PROFILES, communityId, { _id: { $in: ids } }).map(({ personId }) => String(personId));

export function makeMeeting(_id: string, community: Community, speakersIds: readonly string[]): void {
  const { _id: communityId } = community;
  const rolesIds = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.SPEAKER);
  getCollection(MEETINGS).insert({
    _id,
    communityId,
    name: upperFirst(loremWords({ count: random(2, 5) })),
    description: `<p>${loremParagraph()}</p>`,
    startsAt: drawStart(community),
    duration: sample([30, 45, 60]),
    locationId: sample(documentsOf(RESOURCES_LOCATIONS, communityId))?._id,
    labelsIds: someLabels(communityId, MEETINGS),
    _peopleRoles: Object.fromEntries(speakersIds.map((id, position) => [id, { rolesIds, position }])),
    isSample,
  });
}

/** Lets somebody join who is not in the session yet. */
export function makeListener(
  _id: string,
  { communityId, meetingId }: Record<"communityId" | "meetingId", string>,
  peopleIds: readonly string[],
): void {
  const memberships = getCollection(MEETINGS_MEMBERSHIPS);
  // Unlike documentsOf, this selector does not ask for `removedAt`.
  const present = memberships.table.find({ selector: { meetingId } }).map(({ personId }) => personId);
  const personId = sample(peopleIds.filter((id) => !present.includes(id)));
  // When everybody is in the session already, `sample` gives undefined and nothing is stored.
  if (personId) memberships.insert({ _id, communityId, meetingId, personId });
}
