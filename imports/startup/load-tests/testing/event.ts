/*
 * Makes the stored event that a load test runs against. A folder's store gets the example event
 * first, then as many further members as asked, each a copy of one existing user, person and
 * profile. The caller's function then receives these members, adds or looks up what its test
 * needs, and its result is handed back once the store is closed. Members are only tokens and ids
 * here, so the result can be used without the store.
 */
import "imports/startup/server/modules";
import { openExampleEvent } from "imports/startup/server/example-event/example-event";
import { EVENT, SIGN_INS } from "imports/startup/server/example-event/write-event";
import type { FilledEvent, Member } from "imports/startup/load-tests/testing/members";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import { openStore } from "korvessa-platform/store/store";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sortBy } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_MEMBERSHIPS, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/** Who is in the first session before anybody watches. */
const AUDIENCE = 80;

/**
 * The new `_id` is spread last, so it replaces the template's own, and `fields` win over what the
 * template holds.
 */
function copyOf(collection: string, document: Document, fields: object): string {
  const _id = randomId();
  getCollection(collection).table.insert({ ...document, ...fields, _id });
  return _id;
}

/** Writes the example event into a folder, with so many more members, and what else the function adds. */
export async function writeEvent<Filled>(
  folder: string,
  size: number,
  complete: (members: readonly Member[]) => Filled,
): Promise<Filled> {
  const store = openStore({ folder });
  // The example event and the copies are written through the registry's collections, so these need
  // their store before anything is inserted.
  keepDocumentsIn(store);
  await openExampleEvent();
  // The copies and all that `complete` writes belong to one atomic step, and `complete` can
  // already find the new members in the collections.
  const filled = store.atomic(() => complete(addMembers(size)));
  await store.close();
  return filled;
}

/** An event with room for all of them in each session. */
export const fillEvent = (folder: string, size: number): Promise<FilledEvent> =>
  writeEvent(folder, size, (members) => ({ ...EVENT, members, ...openSessions(members) }));

/** Each is like the example's member, under a name of their own. */
function addMembers(size: number): Member[] {
  const like = getCollection(USERS).findOneByEmail(SIGN_INS[0].email, EVENT.accountId);
  const stored = (collection: string, selector: Selector): Document => {
    const [found] = getCollection(collection).table.find({ selector });
    if (!found) throw new Error(`The example event has no ${collection} like this`);
    return found;
  };
  const user = stored(USERS, { _id: like?._id });
  const person = stored(PEOPLE, { userId: user._id });
  const profile = stored(PEOPLE_PROFILES, { personId: person._id });
  return Array.from({ length: size }, (_, number) => {
    // Without fresh values here, each copy would carry the username, emails and services of the
    // example's user. The ids are then passed down the chain: the person points to the new user,
    // the profile to the new person.
    const userId = copyOf(USERS, user, { username: randomId(), emails: [], services: {} });
    const personId = copyOf(PEOPLE, person, { userId });
    const name = { firstName: `Guest ${number}`, lastName: "Hale" };
    const profileId = copyOf(PEOPLE_PROFILES, profile, { ...name, personId });
    return { personId, profileId, token: createLoginToken(userId).token };
  });
}

function openSessions(members: readonly Member[]): Pick<FilledEvent, "labelsIds" | "sessions"> {
  const { communityId } = EVENT;
  const meetings = getCollection(MEETINGS);
  // `multi` takes the limit from every session of the community, not just from the first one
  // found.
  meetings.table.update({ communityId }, { $unset: { capacity: "" } }, { multi: true });
  // A trade show has no page of its own.
  const isShow = ({ isTradeShow = false }: Readonly<{ isTradeShow?: boolean }>) => isTradeShow;
  // False sorts before true, so trade shows come last and the others by their start. Each call
  // fetches anew: the first picks the session to fill, the second reads the counts after the
  // memberships are in.
  const inOrder = () => sortBy(meetings.find({ communityId }).fetch(), [isShow, "startsAt"]);
  const [first] = inOrder();
  // The last members are taken: of 1,000 these are numbers 920 to 999, and of fewer than 80 it is
  // everybody.
  for (const { personId } of members.slice(-AUDIENCE))
    getCollection(MEETINGS_MEMBERSHIPS).insert({ communityId, meetingId: first?._id, personId });
  return {
    labelsIds: first?.labelsIds ?? [],
    sessions: inOrder().map(({ _id, membershipsCount = 0 }) => ({ _id, membershipsCount })),
  };
}
