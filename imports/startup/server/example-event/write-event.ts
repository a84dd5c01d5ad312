import { EXAMPLE_SLUG, exampleHostBelow } from "imports/startup/server/example-event/example-hosts";
import {
  ADMINISTRATOR,
  type ExamplePerson,
  EXHIBITOR,
  MEMBER,
  OTHERS,
} from "imports/startup/server/example-event/people";
import {
  EXHIBITORS,
  type ExampleSession,
  ROOMS,
  SESSIONS,
  TRACKS,
} from "imports/startup/server/example-event/programme";
import { permissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/permissions";
import { setUpCommunication } from "korvessa-communication/server/setup/communication";
import type { StoredPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { FEATURES_BY_COMMUNITY_TYPE } from "korvessa-utilities/constants/community-features";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { SITES } from "korvessa-utilities/constants/sites";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { THEMES } from "korvessa-utilities/constants/themes";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

const {
  ACCOUNTS,
  COMMUNITIES,
  LABEL_SETS,
  LABELS,
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  MESSAGES,
  MESSAGES_FORUMS,
  ORGANIZATIONS,
  ORGANIZATIONS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  PAGES,
  PEOPLE,
  PEOPLE_PROFILES,
  PROFILES_ATTRIBUTES,
  RESOURCES_LOCATIONS,
  SITES: SITES_NAME,
  STYLE_SETTINGS: STYLES,
  USERS,
} = COLLECTIONS_NAMES;

/** The ids of the event, by which it is known again. */
export const EVENT = forcedScope;

type Event = Readonly<{ accountId: string; communityId: string; timeZone: string }>;

/** Who can sign in, and with which address. */
export const SIGN_INS = [
  { role: "member", person: MEMBER, email: "maya@example.com" },
  { role: "exhibitor", person: EXHIBITOR, email: "tomas@example.com" },
  { role: "administrator", person: ADMINISTRATOR, email: "grace@example.com" },
] as const;

const PAGES_OF_EVENT: readonly (readonly [SystemPageType, string])[] = [
  ["ATTENDEES", "People"],
  ["ATTENDEE_DETAILS", "Person"],
  ["MEETINGS", "Agenda"],
  ["MEETING_DETAILS", "Session"],
  ["MY_AGENDA", "My agenda"],
  ["LOGIN", "Sign in"],
  ["REGISTRATION", "Welcome"],
  ["SIGN_UP", "Sign up"],
];

/** The roles that a person can have in a session. */
const SESSION_ROLES = [
  { name: "Speaker", key: ROLES_KEYS.SPEAKER, isSystem: false },
  {
    name: "Trade show meeting host",
    key: ROLES_KEYS.TRADE_SHOW_HOST,
    isSystem: true,
    enabledForWebinarHost: true,
  },
  { name: "Accepted", key: ROLES_KEYS.ATTENDEE, isSystem: true },
  { name: "Requestor", key: ROLES_KEYS.REQUESTOR, isSystem: true },
  { name: "Declined", key: ROLES_KEYS.DECLINED, isSystem: true },
  { name: "Tentative", key: ROLES_KEYS.TENTATIVE, isSystem: true },
  { name: "Unresponded", key: ROLES_KEYS.UNRESPONDED, isSystem: true },
  { name: "Canceled", key: ROLES_KEYS.CANCELED, isSystem: true },
];

/** Fields of people that the event adds to what all events have. */
const PEOPLE_FIELDS = [
  { name: "title", label: "Job title", type: "String" },
  { name: "companyName", label: "Company", type: "String" },
  { name: "about", label: "About me", type: "String" },
] as const;

/** Writes a whole event through its collections. To be called within `atomic`: it is there as a whole or not at all. */
export function writeEvent(password: StoredPassword): void {
  const event = openCommunity();
  const labels = writeLabels(event);
  const rooms = new Map(
    [...ROOMS, ...EXHIBITORS.map(({ booth }) => ({ name: booth, capacity: 8 }))].map((room) => [
      room.name,
      getCollection(RESOURCES_LOCATIONS).insert({ ...room, communityId: event.communityId }),
    ]),
  );
  const people = writePeople(event, labels, password);
  writeExhibitors(event, { labels, rooms, people });
  writeProgramme(event, { labels, rooms, people });
  writeMessages(event, people);
  markAsSamples(event);
}

/** At the end, since a sample that is written again counts as somebody's own. */
function markAsSamples({ accountId, communityId }: Event): void {
  const isSample = { $set: { isSample: true } };
  for (const name of [USERS, PEOPLE, ORGANIZATIONS])
    getCollection(name).table.update({ accountId }, isSample, { multi: true });
  for (const name of [LABELS, MEETINGS, ORGANIZATIONS_PROFILES, PAGES, PEOPLE_PROFILES, RESOURCES_LOCATIONS])
    getCollection(name).table.update({ communityId }, isSample, { multi: true });
}

function openCommunity(): Event {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  const firstDay = moment().tz(timeZone).startOf("day");
  const { accountId, communityId, siteId } = EVENT;
  getCollection(ACCOUNTS).insert({ _id: accountId, companyName: "Harbour Events" });
  getCollection(COMMUNITIES).insert({
    _id: communityId,
    accountId,
    name: "Harbour City Forum",
    description: "Two days for people who plan, build and look after cities by the water.",
    location: "Halvorsund, Old Boatyard",
    slug: EXAMPLE_SLUG,
    domain: exampleHostBelow(settings.public["appHost"]),
    type: COMMUNITY_TYPES.EVENT.value,
    theme: THEMES.BLUE_ROCK,
    timeZone,
    timeFormat: TimeFormat.HOURS24,
    isUSDateFormat: false,
    startsAt: firstDay.toDate(),
    endsAt: firstDay.clone().add(1, "day").endOf("day").toDate(),
    features: FEATURES_BY_COMMUNITY_TYPE[COMMUNITY_TYPES.EVENT.value].map(({ value }) => value),
    isSignUpEnabled: true,
    peopleProfileDefaults: { isVisible: true },
    hasLaunched: true,
  });
  for (const create of permissions) create({ communityId });
  getCollection(STYLES).insert({
    communityId,
    type: STYLE_SETTINGS.GLOBAL,
    theme: {
      colors: { primary: "#0b5a6b", secondary: "#b4451f", backgroundColor: "#f6f4ef", fontColor: "#1c2b2f" },
    },
  });
  getCollection(SITES_NAME).insert({ _id: siteId, communityId, type: SITES.EVENT_APP.type });
  getCollection(PAGES).insert({ communityId, siteId, name: "Home", route: "/" });
  for (const [systemPageType, name] of PAGES_OF_EVENT)
    getCollection(PAGES).insert({ communityId, siteId, systemPageType, name });
  for (const role of SESSION_ROLES) getCollection(MEETINGS_ROLES).insert({ ...role, communityId });
  setUpCommunication(communityId);
  return { accountId, communityId, timeZone };
}

/** The labels of each kind, with the fields that show them. Answers their ids by name. */
function writeLabels({ communityId }: Event): Map<string, string> {
  const sets = [
    { name: "Tracks", collectionName: MEETINGS, labels: TRACKS, isColorCoding: true },
    {
      name: "Interests",
      collectionName: PEOPLE_PROFILES,
      labels: [...new Set(OTHERS.flatMap(({ tags = [] }) => tags))].map((name) => ({ name })),
    },
    {
      name: "Type",
      collectionName: ORGANIZATIONS_PROFILES,
      labels: [{ name: "Sponsor" }, { name: "Exhibitor" }],
    },
  ];
  const ids = new Map<string, string>();
  const attributes = getCollection(PROFILES_ATTRIBUTES);
  for (const { name, collectionName, labels, ...field } of sets) {
    const owned = { communityId, collectionName };
    const labelSetId = getCollection(LABEL_SETS).insert({ ...owned, name });
    for (const label of labels)
      ids.set(
        `${collectionName} ${label.name}`,
        getCollection(LABELS).insert({ ...owned, ...label, labelSetId }),
      );
    attributes.insert({ ...owned, ...field, label: name, type: "Labels", labelSetId, isFilterable: true });
  }
  for (const [position, field] of PEOPLE_FIELDS.entries()) {
    const shown = { optional: true, isSearchable: true, isEditable: true, group: "Basics", position };
    const owned = { communityId, collectionName: PEOPLE_PROFILES };
    attributes.insert({ ...owned, ...field, ...shown }, { skipUniqueNameLogic: true });
  }
  return ids;
}

const nameOf = ({ firstName, lastName }: ExamplePerson): string => `${firstName} ${lastName}`;

/** Answers the people's ids by name. */
function writePeople(
  { accountId, communityId }: Event,
  labels: ReadonlyMap<string, string>,
  password: StoredPassword,
): Map<string, string> {
  const all = [...SIGN_INS, ...OTHERS.map((person) => ({ person, role: undefined, email: undefined }))];
  return new Map(
    all.map(({ person, role, email }) => {
      const { firstName, lastName, isHidden = false, tags = [], staffs: _booth, ...fields } = person;
      const names = { firstName, lastName };
      const { personId } = getCollection(USERS).findOrCreatePersonProfile(
        { accountId, communityId, email },
        {
          ...names,
          ...fields,
          labelsIds: tags.flatMap((tag) => labels.get(`${PEOPLE_PROFILES} ${tag}`) ?? []),
          membership: {
            isVisible: !isHidden,
            isAdmin: role === "administrator",
            firstRegisteredAt: new Date(),
          },
        },
        names,
        password,
      );
      return [nameOf(person), personId];
    }),
  );
}

type Written = Readonly<Record<"labels" | "rooms" | "people", ReadonlyMap<string, string>>>;

function writeExhibitors({ accountId, communityId }: Event, { labels, rooms, people }: Written): void {
  for (const { name, description, type, booth } of EXHIBITORS) {
    const about = { name, description: `<p>${description}</p>` };
    const organizationId = getCollection(ORGANIZATIONS).insert({ ...about, accountId });
    getCollection(ORGANIZATIONS_PROFILES).insert({
      ...about,
      communityId,
      organizationId,
      locationId: rooms.get(booth),
      labelsIds: [labels.get(`${ORGANIZATIONS_PROFILES} ${type}`)],
      membership: { isVisible: true },
    });
    const staff = [EXHIBITOR, ...OTHERS].filter(({ staffs }) => staffs === name);
    getCollection(ORGANIZATIONS_MEMBERSHIPS).addMembers({
      communityId,
      organizationId,
      peopleIds: staff.flatMap((person) => people.get(nameOf(person)) ?? []),
    });
  }
}

function writeProgramme(event: Event, { labels, rooms, people }: Written): void {
  const { communityId } = event;
  const speaker = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.SPEAKER);
  const audience = OTHERS.filter(({ isHidden }) => !isHidden).map(nameOf);
  for (const [index, session] of SESSIONS.entries()) {
    const { name, description, minutes, room, track, speakers = [], joined = 0 } = session;
    const { capacity, hasWaitList: enabledForWaitList } = session;
    const meetingId = getCollection(MEETINGS).insert({
      communityId,
      name,
      description: `<p>${description}</p>`,
      startsAt: startOf(session, event),
      duration: minutes,
      locationId: rooms.get(room),
      labelsIds: track ? [labels.get(`${MEETINGS} ${track}`)] : [],
      ...(capacity && { capacity, enabledForWaitList }),
      _peopleRoles: Object.fromEntries(
        speakers.map((each, position) => [people.get(each), { rolesIds: speaker, position }]),
      ),
    });
    // Each session has other people in its audience.
    const others = [...audience.slice(index * 3), ...audience].filter((each) => !speakers.includes(each));
    for (const [place, each] of [...new Set(others)].slice(0, joined).entries())
      getCollection(MEETINGS_MEMBERSHIPS).insert({
        communityId,
        meetingId,
        personId: people.get(each),
        ...(capacity && place >= capacity && { _waitListNow: true }),
      });
  }
}

/** The time that the event's clocks show, on one of its days. */
const startOf = ({ day, startsAt }: ExampleSession, { timeZone }: Event): Date =>
  moment.tz(`${moment().tz(timeZone).add(day, "days").format("YYYY-MM-DD")} ${startsAt}`, timeZone).toDate();

function writeMessages({ communityId }: Event, people: ReadonlyMap<string, string>): void {
  const [inbox, general] = [
    { name: "Private Messages", isPrivate: true },
    { name: "General", isPrivate: false },
  ].map((forum) => getCollection(MESSAGES_FORUMS).insert({ ...forum, communityId }));
  const write = (author: ExamplePerson, body: string, more: object): string =>
    getCollection(MESSAGES).insert({
      communityId,
      authorId: people.get(nameOf(author)),
      body: `<p>${body}</p>`,
      ...more,
    });
  const question = write(MEMBER, "Does anybody want to share a taxi from the station tomorrow at eight?", {
    forumId: general,
  });
  write(EXHIBITOR, "I have a van with four free seats. Meet me at the clock.", { parentId: question });
  write(ADMINISTRATOR, "The cloakroom is open until seven on both days.", { forumId: general });
  write(EXHIBITOR, "Shall we look at your square’s drains at our booth, before lunch?", {
    forumId: inbox,
    isPrivate: true,
    recipientsIds: [people.get(nameOf(MEMBER))],
  });
}
