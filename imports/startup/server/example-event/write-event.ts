/*
 * Writes the main example event: account, community, site, labels, rooms, people, exhibitors and
 * programme, followed by the smaller parts from neighbouring modules. `writeEvent` runs the steps
 * in order, and the maps from name to id that the early steps return let later ones refer to
 * labels, rooms and people by name. Some steps also look up rows written before them, so moving a
 * step can leave references empty without an error. Marking the rows as samples comes last.
 */
import { fromNow } from "imports/startup/server/example-event/from-now";
import { basename } from "node:path";
import { writeBooths } from "imports/startup/server/example-event/booths";
import { EXAMPLE_SLUG } from "imports/startup/server/example-event/example-hosts";
import { writeFloorPlan } from "imports/startup/server/example-event/floor-plan";
import { writeGame } from "imports/startup/server/example-event/game";
import { writeMessages } from "imports/startup/server/example-event/messages";
import { writeNotices } from "imports/startup/server/example-event/notices";
import { writeOwnFields } from "imports/startup/server/example-event/own-fields";
import {
  ADMINISTRATOR,
  COLLEAGUE,
  COMPETITOR,
  EXHIBITOR,
  MEMBER,
  nameOf,
  OTHERS,
  portraitOf,
} from "imports/startup/server/example-event/people";
import { writePolls } from "imports/startup/server/example-event/polls";
import {
  EXHIBITORS,
  type ExampleSession,
  ROOMS,
  SESSIONS,
  TRACKS,
} from "imports/startup/server/example-event/programme";
import { writeTimeSlots } from "imports/startup/server/example-event/time-slots";
import { writeSisterEvent } from "imports/startup/server/example-event/sister-event";
import { resetContentLayoutByCommunity } from "korvessa-collections/collections/communication/helpers";
import type { StoredPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { EventApp } from "korvessa-collections/templates/defaults/layouts";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import { THEMES } from "korvessa-utilities/constants/themes";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import { without } from "korvessa-vendor/lodash";

/**
 * The collection name `STYLE_SETTINGS` becomes `STYLES` here, because the constants imported above
 * already use that name.
 */
const {
  ACCOUNTS,
  COMMUNITIES,
  FILES,
  IMAGES,
  LABEL_SETS,
  LABELS,
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  ORGANIZATIONS,
  ORGANIZATIONS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  PEOPLE,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
  SITES,
  STYLE_SETTINGS: STYLES,
  USERS,
} = COLLECTIONS_NAMES;

/** The ids of the event, by which it is known again. */
export const EVENT = forcedScope;

/**
 * What the later steps need to know about the event. `openCommunity` returns it once the community
 * and its site are written.
 */
type Event = Readonly<{ accountId: string; communityId: string; timeZone: string }>;

/** Who can sign in, and with which address. */
export const SIGN_INS = [
  { role: "member", person: MEMBER, email: "maya@example.com" },
  { role: "exhibitor", person: EXHIBITOR, email: "tomas@example.com" },
  { role: "same booth", person: COLLEAGUE, email: "nora@example.com" },
  { role: "another booth", person: COMPETITOR, email: "mei@example.com" },
  { role: "administrator", person: ADMINISTRATOR, email: "grace@example.com" },
] as const;

/**
 * Writes an event through its collections, all but its pages. To be called within `atomic`: it is there as a whole or
 * not at all.
 */
export function writeEvent(password: StoredPassword): void {
  const event = openCommunity();
  // Needs the community, whose label sets it looks up, and comes before people, exhibitors and
  // sessions, which refer to labels by id.
  const labels = writeLabels(event);
  writeOwnFields(event.communityId);
  // Booths are stored as locations like the rooms, each with a capacity of 8, so an exhibitor and
  // a session can find their place in the same map. Names have to differ between rooms and booths:
  // for a duplicate, the map would keep the later id.
  const rooms = new Map(
    [...ROOMS, ...EXHIBITORS.map(({ booth }) => ({ name: booth, capacity: 8 }))].map((room) => [
      room.name,
      getCollection(RESOURCES_LOCATIONS).insert({ ...room, communityId: event.communityId }),
    ]),
  );
  const people = writePeople(event, labels, password);
  // Has to come before `writeProgramme`, which finds sponsors among the stored organisations,
  // before `writeTimeSlots`, which looks for the exhibitor that owns a table, and before
  // `writeSisterEvent`, which reuses an organisation of the account.
  writeExhibitors(event, { labels, rooms, people });
  writeBooths(event, people);
  writeProgramme(event, { labels, rooms, people });
  writeTimeSlots(event.communityId, event.timeZone);
  writeNotices(event.communityId);
  writeMessages(event.communityId, people);
  writeFloorPlan(event.communityId, rooms);
  writeGame(event.communityId, people);
  writePolls(event.communityId, people);
  // Relies on the users and organisations written above under the same account, which the sister
  // event shares.
  writeSisterEvent(event.accountId, event.timeZone);
  markAsSamples(event);
}

/** At the end, since a sample that is written again counts as somebody's own. */
function markAsSamples({ accountId, communityId }: Event): void {
  const isSample = { $set: { isSample: true } };
  // These three belong to the account and are matched by its id; the collections in the next loop
  // are matched by community. The sister event marks the rows of its own community itself.
  for (const name of [USERS, PEOPLE, ORGANIZATIONS])
    getCollection(name).table.update({ accountId }, isSample, { multi: true });
  for (const name of [LABELS, MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, RESOURCES_LOCATIONS])
    getCollection(name).table.update({ communityId }, isSample, { multi: true });
}

function openCommunity(): Event {
  // The time zone of the machine that runs this, not one that belongs to the place in the
  // description. It is stored with the event, and the session times are reckoned in it.
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  // Midnight today, so the event is always in its first day when it is written. Two days later at
  // the end of the day gives three full days: written on a Monday, it ends late on Wednesday.
  const firstDay = moment().tz(timeZone).startOf("day");
  // Fixed ids rather than generated ones; the account, the community and the site below are
  // inserted under them.
  const { accountId, communityId, siteId } = EVENT;
  const theme = THEMES.BIG_BUSINESS;
  getCollection(ACCOUNTS).insert({ _id: accountId, companyName: "Harbour Events" });
  const event = {
    _id: communityId,
    accountId,
    name: "Harbour City Forum",
    description: "Three days for people who plan, build and look after cities by the water.",
    location: "Halvorsund, Old Boatyard",
    slug: EXAMPLE_SLUG,
    theme,
    timeZone,
    timeFormat: TimeFormat.HOURS24,
    isUSDateFormat: false,
    startsAt: firstDay.toDate(),
    endsAt: firstDay.clone().add(2, "days").endOf("day").toDate(),
    isSignUpEnabled: true,
    allowWantToMeetOtherAttendees: true,
    allowWantToMeetOrganizations: true,
    allowMaterialUploadBySpeakers: true,
    allowVirtualVideoUploadBySpeakers: true,
    isAgendaCheckInEnabled: true,
    isPublicMeetingsReminderEnabled: true,
    isPrivateMeetingsReminderEnabled: true,
    supportLink: "/good-to-know",
    peopleProfileDefaults: { isVisible: true },
    hasLaunched: true,
  };
  getCollection(COMMUNITIES).insert(event, { sampleData: false, hasOwnContent: true });
  const logoImageId = getCollection(IMAGES).insert({ communityId, url: "/example-event/logo.svg" });
  const globalStyleSettingId = getCollection(STYLES).insert({
    communityId,
    type: STYLE_SETTINGS.GLOBAL,
    theme: {
      colors: { primary: "#0b5a6b", secondary: "#b4451f", backgroundColor: "#f6f4ef", fontColor: "#1c2b2f" },
    },
  });
  // The logo and the global style carry the community's id and are created after it, so their own
  // ids are added in a second step. `createdAt` is moved to four days before the first day, as if
  // the event had been prepared in advance.
  getCollection(COMMUNITIES).table.update(
    { _id: communityId },
    {
      $set: {
        isCreatingTemplate: true,
        createdAt: firstDay.clone().subtract(4, "days").toDate(),
        logoImageId,
        globalStyleSettingId,
        // People are here, so they can say where they meet, or reserve a table.
        disallowPrivateMeetingCustomLocations: false,
        disallowPrivateMeetingReservableLocations: false,
      },
    },
  );
  resetContentLayoutByCommunity(communityId);
  getCollection(SITES).insert(EventApp.build({}, { _id: siteId, scope: { communityId, theme } }));
  return { accountId, communityId, timeZone };
}

/** The ids of all labels, those that every event has and the event's own, by their kind and name. */
function writeLabels({ communityId }: Event): Map<string, string> {
  // The set removes tags that several people share, so each becomes one label. People without tags
  // add nothing.
  const tags = [...new Set(OTHERS.flatMap((person) => person.tags ?? []))];
  const own = [
    { set: "Tracks", collectionName: MEETINGS, added: TRACKS },
    { set: "Tags", collectionName: PEOPLE_PROFILES, added: tags.map((name) => ({ name })) },
  ];
  const labels = getCollection(LABELS);
  for (const { set: name, collectionName, added } of own) {
    // The label sets are looked up, not created, so they have to be there once the community is
    // inserted.
    const labelSetId = getCollection(LABEL_SETS).findOne({ communityId, collectionName, name })?._id;
    for (const label of added) labels.insert({ ...label, communityId, collectionName, labelSetId });
  }
  // Read after the inserts, so that the new labels are included. The key starts with the
  // collection's name, as in `${MEETINGS} ${track}`, which keeps a track and a tag with the same
  // name apart.
  return new Map(
    labels.find({ communityId }).map(({ _id, collectionName, name }) => [`${collectionName} ${name}`, _id]),
  );
}

/** Answers the people's ids by name. */
function writePeople(
  { accountId, communityId }: Event,
  labels: ReadonlyMap<string, string>,
  password: StoredPassword,
): Map<string, string> {
  // Compares the objects themselves, so somebody who can sign in and also appears in `OTHERS` is
  // written once, with the address. This works only while both lists refer to the same object.
  const others = without(OTHERS, ...SIGN_INS.map(({ person }) => person));
  const all = [...SIGN_INS, ...others.map((person) => ({ person, role: undefined, email: undefined }))];
  return new Map(
    all.map(({ person, role, email }) => {
      // `isHidden`, `tags` and `staffs` are taken out because they are not stored as they stand:
      // the first two become `isVisible` and `labelsIds`, and the third is used in
      // `writeExhibitors`. Any further field of a person passes into the profile through `fields`.
      const { firstName, lastName, isHidden = false, tags = [], staffs: _booth, ...fields } = person;
      const names = { firstName, lastName };
      // A tag without a label is dropped by `flatMap`, so no undefined id gets into the list.
      // `role` is undefined for people who cannot sign in, which makes them ordinary members.
      const { personId } = getCollection(USERS).findOrCreatePersonProfile(
        { accountId, communityId, email },
        {
          ...names,
          ...fields,
          picture: { url: portraitOf(person) },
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
      // Names are the keys for exhibitors, speakers and audience later on, so two people with the
      // same name would share one entry, that of the later one.
      return [nameOf(person), personId];
    }),
  );
}

/**
 * The three lookups from name to id that the writers below share. They are read-only here, so no
 * step can add to what another one sees.
 */
type Written = Readonly<Record<"labels" | "rooms" | "people", ReadonlyMap<string, string>>>;

function writeExhibitors({ accountId, communityId }: Event, { labels, rooms, people }: Written): void {
  for (const { name, description, type, booth, ...answers } of EXHIBITORS) {
    // Name and description are stored twice, in the organisation of the account and in its profile
    // for this event. The description is wrapped in a paragraph here, so the programme data has to
    // supply it without one.
    const about = { name, description: `<p>${description}</p>` };
    const organizationId = getCollection(ORGANIZATIONS).insert({ ...about, accountId });
    // `answers` carries whatever other fields the exhibitor has. The label for its type is not
    // among those that `writeLabels` adds, so the type has to be the name of a label that the
    // event already has.
    getCollection(ORGANIZATIONS_PROFILES).insert({
      ...about,
      ...answers,
      communityId,
      organizationId,
      locationId: rooms.get(booth),
      labelsIds: [labels.get(`${ORGANIZATIONS_PROFILES} ${type}`)],
      membership: { isVisible: true },
    });
    // `EXHIBITOR` is added by hand to the people in `OTHERS`. The match is by the exhibitor's
    // exact name, and people without `staffs` are passed over.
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
  // Hidden people do not appear in any audience drawn from this list, though they do have
  // profiles.
  const audience = OTHERS.filter(({ isHidden }) => !isHidden).map(nameOf);
  // The order of `SESSIONS` matters twice: `partOf` is looked up among the meetings already
  // written, so a parent has to come before its parts, and the index decides where each audience
  // begins.
  for (const [index, session] of SESSIONS.entries()) {
    const { name, description, minutes, room, track, speakers = [], joined = 0, isPlanned = false } = session;
    const { capacity, hasWaitList: enabledForWaitList } = session;
    const { videos, isPremiere: releaseVideoOnStart, sponsor, partOf } = session;
    const parent = partOf && getCollection(MEETINGS).findOne({ communityId, name: partOf });
    // A description that begins with "<" is taken as finished markup, and anything else is wrapped
    // in a paragraph. Optional parts are spread in only when they are present, so a session
    // without capacity, videos or a sponsor lacks those fields altogether. The position records
    // the order in which the speakers are listed.
    const meetingId = getCollection(MEETINGS).insert({
      communityId,
      name,
      description: description.startsWith("<") ? description : `<p>${description}</p>`,
      startsAt: startOf(session, event),
      duration: minutes,
      locationId: rooms.get(room),
      ...(parent && { parentId: parent._id }),
      labelsIds: track ? [labels.get(`${MEETINGS} ${track}`)] : [],
      ...(capacity && { capacity, enabledForWaitList }),
      ...(videos && { enabledForVirtualVideos: true, releaseVideoOnStart }),
      ...(sponsor && {
        organizationIds: getCollection(ORGANIZATIONS)
          .find({ accountId: event.accountId, name: sponsor })
          .map(({ _id }) => _id),
      }),
      _peopleRoles: Object.fromEntries(
        speakers.map((each, position) => [people.get(each), { rolesIds: speaker, position }]),
      ),
    });
    writeFiles(meetingId, session, event);
    // Each session has other people in its audience.
    const others = [...audience.slice(index * 3), ...audience].filter((each) => !speakers.includes(each));
    // The set keeps the first occurrence of each name, which turns the doubled list into a
    // rotation: with ten people and index 2, the seventh comes first and the sixth last. Once the
    // index times three passes the end of the list, it starts with the first person again. For a
    // planned session, the member who can sign in goes to the front and so gets a seat first.
    const joining = [...(isPlanned ? [nameOf(SIGN_INS[0].person)] : []), ...new Set(others)];
    // Places count from 0, so with a capacity of 3 and 5 joined, places 0 to 2 have seats and 3
    // and 4 go on the waiting list. `joined` is 0 by default, which gives no memberships, and it
    // cannot bring in more people than the list holds.
    for (const [place, each] of joining.slice(0, joined).entries())
      getCollection(MEETINGS_MEMBERSHIPS).insert({
        communityId,
        meetingId,
        personId: people.get(each),
        ...(capacity && place >= capacity && { _waitListNow: true }),
      });
  }
}

/**
 * Videos and files come as records from a display name to a url, and either may be absent. The
 * session's meeting has to be inserted first, since its id is what ties the files to it.
 */
function writeFiles(_meetingId: string, { videos, files }: ExampleSession, { communityId }: Event): void {
  const { FILE_UPLOADED, VIDEO_UPLOADED } = FILE_TYPES;
  // The type follows from the record an entry stands in, not from its url. Videos are taken to be
  // WebM; among the files, a url ending in ".wav" counts as audio and any other as PDF, so another
  // format needs a case of its own here.
  const all = [
    ...Object.entries(videos ?? {}).map(([name, url]) => ({
      name,
      url,
      type: VIDEO_UPLOADED,
      mimetype: "video/webm",
    })),
    ...Object.entries(files ?? {}).map(([name, url]) => ({
      name,
      url,
      type: FILE_UPLOADED,
      mimetype: url.endsWith(".wav") ? "audio/wav" : "application/pdf",
    })),
  ];
  // `basename` keeps the last part of the url, so "/example-event/quay.pdf" is stored with the
  // filename "quay.pdf".
  for (const file of all)
    getCollection(FILES).insert({ ...file, filename: basename(file.url), communityId, _meetingId });
}

/** The time that the event's clocks show, on one of its days; else some minutes from now. */
const startOf = ({ day, startsAt, startsIn = 0 }: ExampleSession, { timeZone }: Event): Date =>
  startsAt === undefined
    ? fromNow(startsIn)
    : moment
        .tz(`${moment().tz(timeZone).add(day, "days").format("YYYY-MM-DD")} ${startsAt}`, timeZone)
        .toDate();
