/*
 * Turns on the trade show for an existing event and fills it with a live booth and a history of
 * calls. `writeTradeShow` reads the event afresh inside `atomic` and hands it to `write` only
 * while the feature is off, so the feature itself records that the work is done. `write` sets that
 * feature first, then writes the meetings, the booth's video and the calls. An error on the way
 * undoes the whole step, so a later attempt starts from the beginning.
 */
import { fromNow } from "imports/startup/server/example-event/from-now";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { FILE_TYPES } from "korvessa-utilities/constants/files";

const { COMMUNITIES, FILES, MEETINGS, ORGANIZATIONS, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } =
  COLLECTIONS_NAMES;

/** The exhibitor that shows itself live, and has been called. */
const SHOWN = "Rainwell";

/**
 * One past call, told relative to the moment of writing, so that the history looks recent whenever
 * it is written. `caller` and `answeredBy` are full names, which `personIn` turns into ids.
 */
type Call = Readonly<{
  caller: string;
  minutesAgo: number;
  /**
   * Left out when nobody took the call; the stored call then has no responder fields.
   */
  answeredBy?: string;
  /** How long the two have talked, or somebody has waited. */
  minutes: number;
  /**
   * Decides which field receives the closing time: `cancelledAt` if true, otherwise `endedAt`. An
   * unanswered call without this mark therefore counts as ended.
   */
  isGivenUp?: boolean;
}>;

const CALLS: readonly Call[] = [
  { caller: "Omar Haddad", minutesAgo: 170, answeredBy: "Nora Benali", minutes: 12 },
  { caller: "Ingrid Solberg", minutesAgo: 95, answeredBy: "Tomás Herrera", minutes: 7 },
  { caller: "Daniel Kowalski", minutesAgo: 40, minutes: 3 },
  { caller: "Amara Diallo", minutesAgo: 22, minutes: 1, isGivenUp: true },
];

/**
 * The first word is taken as the first name and the rest as the last name, so "Anna de Vries"
 * would be searched as "Anna" and "de Vries". A first name of two words would not be found.
 */
const personIn = (communityId: string, name: string | undefined): string | undefined => {
  const [firstName, ...rest] = name?.split(" ") ?? [];
  return getCollection(PEOPLE_PROFILES).findOne({ communityId, firstName, lastName: rest.join(" ") })
    ?.personId;
};

function writeCalls(communityId: string, organizationId: string): void {
  for (const { caller, minutesAgo, answeredBy, minutes, isGivenUp } of CALLS) {
    const createdAt = moment().subtract(minutesAgo, "minutes").toDate();
    // The call from 170 minutes ago that took 12 minutes was over 158 minutes ago; the one from 22
    // minutes ago was given up after one, 21 minutes ago.
    const over = moment(createdAt).add(minutes, "minutes").toDate();
    const responderId = personIn(communityId, answeredBy);
    // `respondedAt` equals `createdAt`, so an answered call has no waiting time and `minutes` is
    // purely the talk. `skipTimestamps` goes with the explicit `createdAt` and `updatedAt`, which
    // lie in the past.
    getCollection(ORGANIZATIONS_TALK_NOW).insert(
      {
        communityId,
        organizationId,
        personId: personIn(communityId, caller),
        createdAt,
        updatedAt: over,
        ...(responderId && { responderId, responderIds: [responderId], respondedAt: createdAt }),
        ...(isGivenUp ? { cancelledAt: over } : { endedAt: over }),
      },
      { skipTimestamps: true },
    );
  }
}

/** Opens the trade show: its booths can be called at once, and one of them shows itself live. */
export function writeTradeShow({ _id }: Community): void {
  atomic(() => {
    // Another process may have been faster.
    const event = getCollection(COMMUNITIES).findOne(_id);
    if (event && !event.isSomeFeatureEnabled(COMMUNITY_FEATURES.TRADE_SHOW)) write(event);
  });
}

function write({ _id: communityId, accountId, features = [], timeZone }: Community): void {
  const { TRADE_SHOW } = COMMUNITY_FEATURES;
  // Appends to the features the event already has; setting the new one alone would switch the
  // others off.
  getCollection(COMMUNITIES).update(communityId, { $set: { features: [...features, TRADE_SHOW.value] } });
  // Applies to people who staff an organisation, since `$ne: null` leaves out profiles where the
  // field is null or absent.
  getCollection(PEOPLE_PROFILES).table.update(
    { communityId, staffOrganizationId: { $ne: null } },
    { $set: { "membership.isTalkNowStaff": true, isInBooth: true } },
    { multi: true },
  );

  const meetings = getCollection(MEETINGS);
  // A start before the present puts the meetings that use it already under way, so booths can be
  // called at once.
  const now = { communityId, startsAt: fromNow(-30) };
  const callable = { isTalkNow: true, name: "Trade show: call the booths" };
  meetings.insert({ ...now, ...callable, duration: 8 * 60 });
  // The two following days get a meeting of their own at 10:00 by the event's clocks, lasting 7 *
  // 60 = 420 minutes, until 17:00. An event without a time zone is reckoned in UTC.
  for (const day of [1, 2]) {
    const startsAt = moment()
      .tz(timeZone ?? "UTC")
      .add(day, "days")
      .startOf("day")
      .add(10, "hours")
      .toDate();
    meetings.insert({ communityId, ...callable, startsAt, duration: 7 * 60 });
  }

  const organizationId = getCollection(ORGANIZATIONS).findOne({ accountId, name: SHOWN })?._id;
  // Thrown inside `atomic`, so the feature and the meetings written above do not remain either.
  if (!organizationId) throw new Error(`The example event has no exhibitor called ${SHOWN}`);
  const parentId = meetings.insert({ ...now, duration: 8 * 60, name: "Trade show" });
  // A trade show of its own accord gets a live meeting for each booth, for which there is no video service here.
  meetings.table.update({ _id: parentId }, { $set: { isTradeShow: true } });
  // `parentId` hangs the booth under the trade show, which therefore has to be inserted first. The
  // id returned here is what attaches the video below.
  const boothId = meetings.insert({
    ...now,
    duration: 8 * 60,
    name: `${SHOWN}: the model of a rain garden`,
    parentId,
    isChildTradeShow: true,
    organizationIds: [organizationId],
    enabledForVirtualVideos: true,
  });
  getCollection(FILES).insert({
    communityId,
    name: "The rain garden fills",
    url: "/example-event/harbour.webm",
    filename: "harbour.webm",
    type: FILE_TYPES.VIDEO_UPLOADED,
    mimetype: "video/webm",
    _meetingId: boothId,
  });
  // At the end, since a sample that is written again counts as somebody's own.
  const written = { $or: [{ isTalkNow: true }, { _id: { $in: [parentId, boothId] } }] };
  // Finds the callable meetings by their flag and the other two by id, so the event's remaining
  // meetings are left as they are.
  meetings.table.update({ communityId, ...written }, { $set: { isSample: true } }, { multi: true });
  writeCalls(communityId, organizationId);
}
