/*
 * Checks the permission rules against a test store: which rules decide a question, whether changes
 * are noticed at once, and whether an administrator's edits outlast the default rules. The tests
 * share one set of ids for community, user, person and profile, and `beforeEach` inserts the
 * community and the person again under them. The profile is left to the tests that need one, since
 * its roles differ. Fixtures are mostly written without hooks, so that just the documents named
 * here come into play.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import Permissions from "korvessa-collections/collections/permissions/permissions";
import { RolesCollection } from "korvessa-collections/collections/permissions/roles";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES, WHEN } from "korvessa-utilities/constants/permissions";
import { beforeEach, expect, test } from "vitest";

const { READ, CREATE, UPDATE, DESTROY } = CRUD;
const { MEETINGS, SYSTEM } = GROUPS;
const noHooks = { noHooks: true };

const communityId = randomId();
const userId = randomId();
const personId = randomId();
const profileId = randomId();

/**
 * Asking again for the same name gives the same id, so a role used in a rule and one given to a
 * profile or meeting are the same role.
 */
const roleId = (name: string): string => RolesCollection.findOrCreate({ communityId, name });

function insertProfile(...roles: string[]): void {
  getCollection("people-profiles").insert(
    { _id: profileId, personId, communityId, rolesIds: roles.map(roleId) },
    noHooks,
  );
}

// Meetings are the one feature switched on, which the cases about meeting targets build on.
beforeEach(() => {
  testStore();
  getCollection("communities").insert(
    { _id: communityId, accountId: randomId(), features: [COMMUNITY_FEATURES.MEETINGS.value] },
    noHooks,
  );
  getCollection("people").insert({ _id: personId, userId, accountId: randomId() }, noHooks);
});

test("what a rule allows and none forbids may be done, by whom and with what the rules name", () => {
  const attendee = SOURCE_ROLES.ATTENDEE;
  insertProfile(attendee);
  const rules = [
    { source: attendee, can: [READ], target: TARGET_ROLES.PAGE },
    { source: attendee, can: [CREATE, UPDATE], target: TARGET_ROLES.MEETINGS_MEMBERSHIP, group: MEETINGS },
    {
      source: attendee,
      cannot: [CREATE],
      target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
      group: MEETINGS,
      on: TARGET_ROLES.MEETINGS_RESTRICTED,
    },
    { source: attendee, can: [READ], target: TARGET_ROLES.NOTES, when: WHEN.OWNER },
    { source: SOURCE_ROLES.ANONYMOUS, can: [READ], target: TARGET_ROLES.ALL, group: SYSTEM },
    { source: SOURCE_ROLES.ANONYMOUS, cannot: [READ], target: TARGET_ROLES.PAGE_PRIVATE },
    { source: attendee, can: [READ], target: TARGET_ROLES.MEETINGS_PRIVATE },
  ];
  for (const rule of rules) Permissions.createWithRoles({ communityId, ...rule });

  // A meeting that bears the restricted role, for the rule that forbids joining `on` such
  // meetings. With an empty meeting, or none at all, the answers differ: see the three cases made
  // from `join`.
  const restricted = { rolesIds: [roleId(TARGET_ROLES.MEETINGS_RESTRICTED)] };
  // A target may be a record: `_roles` names what it is and `when` tells how the asking person
  // relates to it. This one belongs to whoever asks, while `others` has the same role but no
  // relation.
  const note = { _roles: () => [TARGET_ROLES.NOTES], when: () => WHEN.OWNER };
  const others = { ...note, when: () => undefined };
  const join = { target: TARGET_ROLES.MEETINGS_MEMBERSHIP, action: CREATE };
  // Each case overrides the defaults given below. A list of actions passes when all of them are
  // allowed, so READ with UPDATE fails though READ alone passes. Asking for a group leaves out
  // rules without one: the attendee's page rule does not count for SYSTEM, and the visitor's rule
  // in SYSTEM does not count for MEETINGS.
  const cases: [Partial<Parameters<typeof Permissions.can>[0]>, boolean][] = [
    [{ target: TARGET_ROLES.PAGE }, true],
    [{ target: TARGET_ROLES.PAGE, action: UPDATE }, false],
    [{ target: TARGET_ROLES.PAGE, action: [READ, UPDATE] }, false],
    [{ target: TARGET_ROLES.PAGE, options: { group: SYSTEM } }, false],
    [{ target: TARGET_ROLES.PAGE, source: profileId }, true],
    [{ target: TARGET_ROLES.PAGE, source: getCollection("people-profiles").findOne(profileId) }, true],
    [{ target: TARGET_ROLES.PAGE, source: null }, true],
    [{ target: TARGET_ROLES.PAGE, source: null, options: { group: MEETINGS } }, false],
    [{ target: TARGET_ROLES.PAGE_PRIVATE, source: null }, false],
    [join, false],
    [{ ...join, options: { context: { meeting: {} } } }, true],
    [{ ...join, options: { context: { meeting: restricted } } }, false],
    [{ ...join, action: [UPDATE, CREATE], options: { context: { meeting: restricted } } }, false],
    [{ target: note, options: { when: WHEN.OWNER } }, true],
    [{ target: note }, false],
    [{ target: others, options: { when: WHEN.OWNER } }, false],
    // The community has no private meetings.
    [{ target: TARGET_ROLES.MEETINGS_PRIVATE }, false],
    [{ target: TARGET_ROLES.PAGE, communityId: randomId() }, false],
  ];
  // The defaults come before the spread, so a case that names `source: null` really asks for a
  // visitor.
  const answers = cases.map(([given]) =>
    Permissions.can({ communityId, source: userId, action: READ, target: "", ...given }),
  );
  expect(answers).toEqual(cases.map(([, expected]) => expected));
});

test("a rule, a role or a profile that is withdrawn counts at once, also for who is watching", async () => {
  insertProfile(SOURCE_ROLES.ATTENDEE);
  const ruleId = Permissions.createWithRoles({
    communityId,
    source: SOURCE_ROLES.ATTENDEE,
    can: [READ],
    target: TARGET_ROLES.ALL,
  });
  const profiles = getCollection("people-profiles");
  const check = { communityId, source: userId, action: READ, target: TARGET_ROLES.PAGE };
  // No page roles are prepared, so the link asked about below has none, and just the rule about
  // all targets can allow it.
  const navLinks = { community: getCollection("communities").findOne(communityId), preparedNavLinkRoles: {} };
  const seen: boolean[] = [];
  const watching = autorun(() => void seen.push(Permissions.can(check)));
  const ask = (): boolean[] => {
    // Runs the watcher if a change has invalidated it; otherwise the last entry of `seen` could
    // still be the answer from before the change.
    flush();
    return [
      Permissions.can(check),
      Permissions.canForNavLinks({ ...check, ...navLinks })({ _id: "" }),
      seen.at(-1)!,
    ];
  };
  // The steps build on each other: each withdrawal is undone before the next, so that a false
  // answer comes from that one change. The first step changes nothing and tests the starting
  // state.
  const changes: [() => unknown, boolean][] = [
    [() => undefined, true],
    [() => Permissions.update(ruleId, { $set: { customRemovedAt: new Date() } }, noHooks), false],
    [() => Permissions.update(ruleId, { $unset: { customRemovedAt: "" } }, noHooks), true],
    [() => profiles.update(profileId, { $set: { rolesIds: [] } }, noHooks), false],
    [
      () => profiles.update(profileId, { $set: { rolesIds: [roleId(SOURCE_ROLES.ATTENDEE)] } }, noHooks),
      true,
    ],
    [() => profiles.update(profileId, { $set: { removedAt: new Date() } }, noHooks), false],
    [() => profiles.update(profileId, { $unset: { removedAt: "" } }, noHooks), true],
    [() => profiles.remove(profileId, noHooks), false],
  ];
  for (const [change, expected] of changes) {
    change();
    expect(ask()).toEqual([expected, expected, expected]);
    // Only from now on answers are remembered: the next change has to find some.
    await new Promise((resolve) => setImmediate(resolve));
    expect(ask()).toEqual([expected, expected, expected]);
  }
  // Ends the computation, so that it does not go on reacting to later writes.
  watching.stop();
});

test("a default rule that an administrator has changed or removed is not made again", () => {
  const rule = {
    communityId,
    source: SOURCE_ROLES.ATTENDEE,
    can: [READ],
    target: [TARGET_ROLES.MAP, TARGET_ROLES.PAGE],
    group: MEETINGS,
  };
  const id = Permissions.createWithRoles(rule);
  expect(Permissions.createWithRoles(rule)).toBe(id);
  // The same rule with a condition is a rule of its own.
  const own = Permissions.createWithRoles({ ...rule, when: WHEN.OWNER });
  expect(own).not.toBe(id);

  // Turns the allowing rule into a forbidding one, as the editor would: `can` must vanish when
  // `cannot` is set.
  const { sourceIds, targetIds } = Permissions.findOne(id)!;
  Permissions.updateExisting({
    _id: id,
    communityId,
    sourceIds,
    targetIds,
    cannot: [READ, DESTROY],
    group: MEETINGS,
  });
  expect(Permissions.findOne(id)).toMatchObject({ cannot: [READ, DESTROY], isCustom: true });
  expect(Permissions.findOne(id)).not.toHaveProperty("can");
  // The default is recognised in its changed form although it now forbids. It is still found when
  // the default names just MAP, one of its two targets, but not when it names HOME, which the
  // changed rule lacks.
  expect(Permissions.createWithRoles(rule)).toBe(id);
  expect(Permissions.createWithRoles({ ...rule, target: TARGET_ROLES.MAP })).toBe(id);
  expect(Permissions.createWithRoles({ ...rule, target: TARGET_ROLES.HOME })).not.toBe(id);

  // The removed rule stays stored with a date, and that is how it is found again instead of being
  // made anew.
  Permissions.update(own, { $set: { customRemovedAt: new Date() } });
  expect(Permissions.createWithRoles({ ...rule, when: WHEN.OWNER })).toBe(own);
});
