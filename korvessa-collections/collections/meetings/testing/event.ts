/*
 * Sets up a small event on a fresh test store: a community, its meeting roles, the system
 * campaigns and three people. testStore runs before the first insert, and everything is stored
 * with the same options, which ask for no hooks and no validation. What testEvent returns are ids
 * and closures over the community's id and the map of roles, so a test can name roles by key and
 * read back which campaigns were queued.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  COMMUNITY_FEATURES,
  type CommunityFeatureValue,
} from "korvessa-utilities/constants/community-features";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";
import { vi } from "vitest";

const noHooks = { noHooks: true, validate: false };

/** A day of the event, which begins a year from now. */
const year = new Date().getUTCFullYear() + 1;
/**
 * The day is put behind a literal 0, so it has to be a single digit. The time is UTC, two hours
 * behind Berlin in May: at(1, "00:00") is 02:00 on the first of May there.
 */
export const at = (day: number, time: string): Date => new Date(`${year}-05-0${day}T${time}:00Z`);

/** An event in Berlin with its meeting roles and three people, on an empty store. */
export function testEvent(
  features: readonly CommunityFeatureValue[] = [COMMUNITY_FEATURES.MEETINGS_MESSAGES.value],
) {
  testStore();
  // Replaces console.warn by a silent spy, which stays in place until the mocks are restored.
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  const communityId = randomId();
  const community = {
    _id: communityId,
    accountId: randomId(),
    name: "Spring Fair",
    timeZone: "Europe/Berlin",
    startsAt: at(1, "00:00"),
    endsAt: at(3, "12:00"),
    features,
  };
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).insert(community, noHooks);
  // The ids are drawn before the roles are stored, so that rolesIds can later turn a key into the
  // id of its stored role.
  const roles = new Map<string, string>(valuesOf(ROLES_KEYS).map((key) => [key, randomId()]));
  for (const [key, _id] of roles) {
    const isSystem = key !== ROLES_KEYS.SPEAKER;
    getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).insert(
      { _id, communityId, key, name: key, isSystem },
      noHooks,
    );
  }
  // These are stored as templates, so sent, which looks for "queued", does not list them.
  for (const name of valuesOf(SYSTEM_CAMPAIGNS))
    getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS).insert(
      {
        communityId,
        name,
        isSystem: true,
        status: "template",
        modalities: ["email"],
        contentLayoutId: randomId(),
      },
      noHooks,
    );
  const join = (firstName: string): string => {
    const personId = randomId();
    // The user's id is the person's without its first four characters, behind "user": "abcd1234"
    // gives "user1234". The two ids differ, so a test notices when one is used for the other.
    const userId = `user${personId.slice(4)}`;
    getCollection(COLLECTIONS_NAMES.PEOPLE).insert(
      { _id: personId, userId, firstName, lastName: "Test" },
      noHooks,
    );
    const profile = { personId, communityId, firstName, lastName: "Test", membership: { isVisible: true } };
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).insert(profile, noHooks);
    return personId;
  };
  // Gives one id for each key, in the order of the keys.
  const rolesIds = (...keys: readonly RoleKey[]): string[] => keys.map((key) => roles.get(key) ?? "");
  return {
    communityId,
    ann: join("Ann"),
    bob: join("Bob"),
    eve: join("Eve"),
    rolesIds,
    /** People with the role that each gets. */
    as: (people: Readonly<Record<string, RoleKey>>): PeopleRoles =>
      Object.fromEntries(
        Object.entries(people).map(([personId, key]) => [personId, { rolesIds: rolesIds(key) }]),
      ),
    /** What has gone out, in this order. */
    sent: (): unknown[] =>
      getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS)
        .find({ communityId, status: "queued" })
        .map(({ name }) => name),
  };
}
