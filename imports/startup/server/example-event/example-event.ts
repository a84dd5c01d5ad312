import { showOwnFields } from "imports/startup/server/example-event/own-fields";
import { writeShowcase } from "imports/startup/server/example-event/showcase";
import { writeTradeShow } from "imports/startup/server/example-event/trade-show";
import { openSisterEvent, SISTER_SLUG } from "imports/startup/server/example-event/sister-event";
import { writeWelcome } from "imports/startup/server/example-event/welcome";
import { EVENT, SIGN_INS, writeEvent } from "imports/startup/server/example-event/write-event";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { hashPassword, type StoredPassword } from "korvessa-platform/accounts/passwords";
import { storePassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { isDevelopment } from "korvessa-utilities/constants/environments";

const { ACCOUNTS, COMMUNITIES, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/** Everybody knows it, so it opens nothing outside development. */
const PASSWORD = "harbour lights";

/**
 * In development an empty store gets an event to look at. Anywhere else there is none: one that lies in the store
 * since then is closed, and nobody can sign in to it. Answers the lines that tell a developer how to get in.
 */
export async function openExampleEvent(): Promise<readonly string[]> {
  if (!isDevelopment()) {
    atomic(close);
    return isMissing()
      ? ['There is no event yet. "npm run manage -- create-event --help" tells how to make one.']
      : [];
  }
  if (isMissing() || isClosed()) {
    const password = await hashPassword(PASSWORD);
    // Another process may have been faster.
    atomic(() => {
      if (isMissing()) writeEvent(password);
      else if (isClosed()) reopen(password);
    });
  }
  const event = getCollection(COMMUNITIES).findOne(EVENT.communityId);
  // Like any new event it gets the default pages. After a stop the rest follows.
  if (event?.isCreatingTemplate) {
    await createPages(event);
    atomic(() => {
      // Another process may have been faster here too.
      if (!writeShowcase(event)) return;
      writeWelcome(event);
      writeTradeShow(event);
      showOwnFields(event._id);
    });
  }
  if (event) await openSisterEvent(event.accountId);
  return event ? describeSignIns() : [];
}

const describeSignIns = (): string[] => [
  `An example event is open. Sign in with the password "${PASSWORD}" as`,
  ...SIGN_INS.map(({ role, email }) => `  ${role.padEnd(15)}${email}`),
];

/** Whoever has data of their own keeps to them. */
const isMissing = (): boolean =>
  [ACCOUNTS, COMMUNITIES, USERS].every(
    (name) => getCollection(name).table.count({ selector: {}, limit: 1 }) === 0,
  );

const isClosed = (): boolean => Boolean(getCollection(COMMUNITIES).findOne(EVENT.communityId)?.disabledAt);

const { accountId } = EVENT;

/** The events that somebody has made in the example's account: they are theirs, and so are their members. */
const findOwnEvents = (): string[] =>
  getCollection(COMMUNITIES)
    .find({ accountId, type: COMMUNITY_TYPES.EVENT.value, slug: { $ne: SISTER_SLUG } })
    .fetch()
    .flatMap(({ _id }) => (_id === EVENT.communityId ? [] : _id));

/** The example's events; the list of the account's events too when there are no others in it. */
function exampleEvents(): Selector {
  const own = findOwnEvents();
  return own.length > 0
    ? { accountId, type: COMMUNITY_TYPES.EVENT.value, _id: { $nin: own } }
    : { accountId };
}

/** Who is in the example alone, and in any case those whose password everybody knows. */
function findUsersIds(): string[] {
  const users = getCollection(USERS);
  const known = SIGN_INS.map(({ email }) => users.findOneByEmail(email, accountId)?._id);
  const profiles = getCollection(PEOPLE_PROFILES).table.find({
    selector: { communityId: { $in: findOwnEvents() } },
  });
  const people = getCollection(PEOPLE).table.find({
    selector: { _id: { $in: profiles.map(({ personId }) => personId) } },
  });
  const members = new Set(people.map(({ userId }) => userId));
  return users.table
    .find({ selector: { accountId }, fields: { _id: 1 } })
    .flatMap(({ _id }) => (members.has(_id) && !known.includes(_id) ? [] : _id));
}

function close(): void {
  const communities = getCollection(COMMUNITIES);
  if (!communities.findOne(EVENT.communityId) || isClosed()) return;
  const disabled = { $set: { disabledAt: new Date(), isSignUpEnabled: false } };
  communities.update(exampleEvents(), disabled, { multi: true });
  for (const _id of findUsersIds()) {
    getCollection(USERS).table.update({ _id }, { $unset: { services: "" } });
    endSessions(_id);
  }
}

function reopen(password: StoredPassword): void {
  const communities = getCollection(COMMUNITIES);
  communities.update(exampleEvents(), { $unset: { disabledAt: "" } }, { multi: true });
  communities.update(EVENT.communityId, { $set: { isSignUpEnabled: true } });
  for (const { email } of SIGN_INS) {
    const user = getCollection(USERS).findOneByEmail(email, accountId);
    if (user) storePassword(user._id, password);
  }
}
