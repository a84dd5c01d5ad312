/*
 * Starts a test event, opens sign-up for its community, and prepares two meetings that differ only
 * in whether they have a waiting list. The parent process then gets one message with the port and
 * the ids that its tests need.
 */
import "imports/api/methods";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { findPersonId } from "korvessa-api/utils/access/standing";
import { registerMethod } from "korvessa-platform/methods/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

/** An event on a server that tests start as a process. Anybody may join it, and its one session is full. */
const event = await TestEvent.start();
const { accountId, communityId } = event;
const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;

getCollection(COMMUNITIES).table.update(
  { _id: communityId },
  { $set: { isSignUpEnabled: true, domain: "event.example" } },
);
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MEETINGS_MEMBERSHIP, group: GROUPS.MEETINGS });
const attendee = { communityId, key: ROLES_KEYS.ATTENDEE, name: "Attendee", isSystem: true };
const rolesIds = [event.store(MEETINGS_ROLES, attendee)];
const openMeeting = (enabledForWaitList: boolean): string => {
  const meetingId = event.store(MEETINGS, { communityId, name: "Keynote", capacity: 1, enabledForWaitList });
  const { personId } = event.people.member;
  event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds });
  // The count is set to match the one membership stored above: 1 of a capacity of 1, so the
  // meeting has no place left.
  getCollection(MEETINGS).table.update({ _id: meetingId }, { $set: { membershipsCount: 1 } });
  return meetingId;
};

// A function, not an arrow, because the user's id is read from the `this` of the method call.
registerMethod("test.personId", function () {
  return findPersonId(this.userId);
});

const address = event.server.http.address();
// Without an IPC channel `send` is undefined, and the optional call then skips its arguments too:
// neither meeting is opened.
process.send?.({
  port: typeof address === "object" ? address?.port : undefined,
  accountId,
  communityId,
  withWaitList: openMeeting(true),
  full: openMeeting(false),
});
