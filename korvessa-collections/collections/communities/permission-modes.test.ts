/*
 * Checks who may do what under the permission modes, against a store filled anew for each test.
 * beforeEach inserts a community with all features and runs the default creators; join then adds
 * people, and setMode switches the mode and rebuilds the rules. The tests ask either
 * permissions.can for a single answer or readableRoles for what a list would show.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { permissions as creators } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/permissions";
import { readableRoles } from "korvessa-collections/collections/permissions/readable-roles";
import { subjectOf } from "korvessa-collections/collections/permissions/subject";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import type { PermissionsMode } from "korvessa-utilities/constants/permission-modes";
import { CRUD, GROUPS, TARGET_ROLES as ON } from "korvessa-utilities/constants/permissions";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
const permissions = getCollection(COLLECTIONS_NAMES.PERMISSIONS);
const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
const { READ, CREATE, DESTROY } = CRUD;
const communityId = randomId();

beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  // noHooks leaves the default rules to the loop below, which creates them openly from the
  // creators.
  communities.insert(
    { _id: communityId, accountId: randomId(), features: ALL_COMMUNITY_FEATURES_VALUES },
    { noHooks: true },
  );
  for (const create of creators) create({ communityId });
});

/**
 * Makes a person and their profile in the community and returns the user's id, since that is what
 * the permission checks take as the source. The given fields go on the profile: membership or
 * labels decide what the person may do.
 */
function join(fields: object): string {
  const [userId, personId] = [randomId(), randomId()];
  getCollection(COLLECTIONS_NAMES.PEOPLE).insert(
    { _id: personId, userId, accountId: randomId() },
    { noHooks: true },
  );
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).insert({ personId, communityId, ...fields });
  return userId;
}

function setMode(permissionsMode: PermissionsMode): void {
  // The update skips the hooks, so the reset on the next line is the one that counts. It runs on
  // the record read again, which already has the new mode, and it runs even when the mode is the
  // same as before.
  communities.update(communityId, { $set: { permissionsMode } }, { noHooks: true });
  communities.findOne(communityId)?.resetPermissions();
}

// The expected names stand in the order of the targets array, because filter keeps it.
// NOTIFICATIONS and PAGE_PRIVATE are asked for too and appear in no row, so visitors may read them
// in none of the modes.
test.each<[PermissionsMode, string]>([
  ["PRIVATE", "about-app"],
  ["SEMI_PRIVATE", "about-app community home meetings-public-list page"],
  ["PUBLIC", "about-app attendee-list community home meetings-public-list message-public page"],
])("what visitors of a %s community may read", (mode, expected) => {
  setMode(mode);
  const targets = [
    ON.ABOUT_APP,
    ON.ATTENDEE_LIST,
    ON.COMMUNITY,
    ON.HOME,
    ON.MEETINGS_PUBLIC_LIST,
    ON.MESSAGE_PUBLIC,
    ON.NOTIFICATIONS,
    ON.PAGE,
    ON.PAGE_PRIVATE,
  ];
  const readable = targets.filter((target) =>
    permissions.can({ communityId, source: null, action: READ, target }),
  );
  expect(readable.join(" ")).toBe(expected);
  const people = readableRoles(subjectOf(null, communityId), communityId, GROUPS.PEOPLE_PROFILES);
  // toBe is strict: in a public community matchNothing has to be absent, and false would fail.
  expect(people.matchNothing).toBe(mode === "PUBLIC" ? undefined : true);
});

test("members, administrators and the platform's staff may do what is theirs", () => {
  const [member, admin, staff] = [
    join({}),
    join({ membership: { isAdmin: true } }),
    join({ membership: { isKorvessaAdmin: true } }),
  ];
  const target = communities.findOne(communityId) ?? "";
  // Gives three answers in the order member, administrator, staff. The check is spread last, so
  // its action or target replaces the defaults.
  const may = (check: object) =>
    [member, admin, staff].map((source) =>
      permissions.can({ communityId, source, action: READ, target, ...check }),
    );
  expect(may({})).toEqual([true, true, true]);
  expect(may({ action: DESTROY })).toEqual([false, false, true]);
  const joining = { action: CREATE, target: ON.MEETINGS_MEMBERSHIP };
  const restricted = { rolesIds: [roles.findOrCreate({ communityId, name: ON.MEETINGS_RESTRICTED })] };
  const inMeeting = (meeting: object) => ({
    ...joining,
    options: { group: GROUPS.MEETINGS, context: { meeting } },
  });
  // The staff may destroy the community but not join a meeting, so their rights are no superset of
  // a member's.
  expect(may(inMeeting({}))).toEqual([true, true, false]);
  // With the restricted role on the meeting, being an administrator does not help either.
  expect(may(inMeeting(restricted))).toEqual([false, false, false]);
});

test("speakers see rehearsals, others don't", () => {
  const labelId = getCollection(COLLECTIONS_NAMES.LABELS).insert({
    name: "Speaker",
    communityId,
    collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  });
  const rehearsal = { communityId, source: { labelId }, can: [READ], group: GROUPS.MEETINGS };
  // The rule gives READ on rehearsals to the label alone. That makes the role one that people
  // without the label cannot read: the first person has 1 such role, the one with the label 0.
  permissions.createWithRoles({ ...rehearsal, target: ON.MEETING_DRY_RUN });
  const hidden = [join({}), join({ labelsIds: [labelId] })].map(
    (userId) =>
      readableRoles(subjectOf(userId, communityId), communityId, GROUPS.MEETINGS).cannotRolesIds.length,
  );
  expect(hidden).toEqual([1, 0]);
});

test("rules come anew with another mode; what an administrator has made of them stays when they say so", () => {
  const before = permissions.find({ communityId }).count();
  const rule = permissions.findOne({ communityId, group: GROUPS.POLLS });
  // The rule is marked as removed and not deleted, so it still counts in the comparison with the
  // number taken before.
  permissions.update(rule?._id ?? "", { $set: { customRemovedAt: new Date() } });
  communities.update(communityId, { $set: { isPermissionsCustomized: true } }, { noHooks: true });
  setMode("SEMI_PRIVATE");
  expect(permissions.find({ communityId }).count()).toBe(before);
  // The same id shows that a customized reset keeps the marked rule and adds no second one beside
  // it.
  expect(permissions.find({ communityId, group: GROUPS.POLLS }).map(({ _id }) => _id)).toEqual([rule?._id]);
  communities.update(communityId, { $set: { isPermissionsCustomized: false } }, { noHooks: true });
  // The mode is already SEMI_PRIVATE; only the cleared flag differs, and now the reset brings the
  // rule without its mark.
  setMode("SEMI_PRIVATE");
  expect(permissions.findOne({ communityId, group: GROUPS.POLLS })).not.toHaveProperty("customRemovedAt");
});
