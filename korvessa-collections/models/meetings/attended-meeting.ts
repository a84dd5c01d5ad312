/*
 * Answers who takes part in a meeting and whether there is room for more. Roles are kept apart
 * from memberships, so questions about roles take two steps: the community's roles give ids, and
 * those ids select memberships; profiles are then found by the memberships' person ids. These
 * lookups carry communityId and run anew at each call, as nothing is kept on the instance. The
 * capacity methods query no memberships: they rest on seatsLeft, which works with the counters
 * stored in the meeting itself.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type Membership from "korvessa-collections/models/meetings/membership";
import { peopleWithRoleKey } from "korvessa-collections/models/meetings/people-with-role";
import { ScheduledMeeting } from "korvessa-collections/models/meetings/scheduled-meeting";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

/**
 * Apart from fields, which shapes the memberships that come back, these terms describe roles: the
 * flags go as they are into the search for roles.
 */
export type MembershipsTerms = Readonly<{
  withRoleKey?: RoleKey;
  withRoleKeys?: readonly string[];
  withoutRoleKeys?: readonly RoleKey[];
  enabledForWebinarPanelist?: boolean;
  enabledForWebinarHost?: boolean;
  fields?: FieldChoice;
}>;

/** Who takes part in a meeting, and how many. */
export class AttendedMeeting extends ScheduledMeeting {
  memberships(fields?: FieldChoice): Membership[] {
    const { _id: meetingId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
      .find({ meetingId, communityId }, { fields })
      .fetch();
  }

  /** Those who hold one of the community's roles that the terms describe. */
  getMemberships(terms: MembershipsTerms & Readonly<{ count: true }>): number;
  /**
   * Without count, or with false, the memberships themselves come back; a literal true is needed
   * for the number.
   */
  getMemberships(terms?: MembershipsTerms & Readonly<{ count?: false }>): Membership[];
  getMemberships({
    withRoleKey,
    withRoleKeys = [],
    withoutRoleKeys = [],
    fields,
    count = false,
    ...flags
  }: MembershipsTerms & Readonly<{ count?: boolean }> = {}): Membership[] | number {
    const { _id: meetingId, communityId } = this;
    // The single key joins the list, so both terms widen the choice: keys ["a"] with key "b" look
    // for ["a", "b"].
    const includeKeys = [...withRoleKeys, ...(withRoleKey ? [withRoleKey] : [])];
    // An empty list of keys is left out of the query and so means no condition, not nobody.
    // Callers for whom an empty list means nobody must check that themselves, as
    // getSpeakersProfiles does.
    const rolesIds = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
      .findBy("community", {
        communityId,
        ...flags,
        ...(withoutRoleKeys.length > 0 && { excludeKeys: [...withoutRoleKeys] }),
        ...(includeKeys.length > 0 && { includeKeys }),
      })
      .map(({ _id }) => _id);
    // If no role fits the terms, $in is empty and the result is [] or 0. A membership without
    // roles isn't found here even when no terms are given; memberships() does return it.
    const selector = { meetingId, communityId, rolesIds: { $in: rolesIds } };
    const found = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find(selector, { fields });
    return count ? found.count() : found.fetch();
  }

  /** Of a video meeting those who host it don't count. */
  getMembershipsDefaultSystem(): Membership[] {
    const { _id: meetingId, communityId, enabledForZEMLO } = this;
    // With $ne, roles that don't have the flag at all stay in, as do those where it is false. For
    // a meeting without video the condition is absent and all the community's roles count.
    const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).find({
      communityId,
      ...(enabledForZEMLO && { enabledForWebinarHost: { $ne: true } }),
    });
    const rolesIds = { $in: roles.map(({ _id }) => _id) };
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
      .find({ meetingId, communityId, rolesIds })
      .fetch();
  }

  /**
   * The check for an empty personId comes before the query, because a search for null could match
   * a membership that names no person.
   */
  getMembershipFor({ personId }: Readonly<{ personId: string | null | undefined }>): Membership | undefined {
    const { _id: meetingId, communityId } = this;
    if (!personId) return undefined;
    return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne({
      meetingId,
      personId,
      communityId,
    });
  }

  /** Makes somebody take part; without roles in the usual one. The membership's hooks count them. */
  createMembership(personId: string, rolesIds?: readonly string[]): void {
    const { _id: meetingId, communityId } = this;
    const membership = { meetingId, personId, communityId };
    // The upsert makes a second call for the same person harmless: it finds the first membership
    // instead of adding another. Roles that are given replace the earlier ones as a whole; without
    // them the modifier changes nothing in an existing membership.
    getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).upsert(membership, {
      $setOnInsert: membership,
      ...(rolesIds && { $set: { rolesIds } }),
    });
  }

  /** Whether the person presents or hosts the live meeting. */
  isZemloHostOrPanelist(personId: string | null | undefined): boolean {
    const membership = this.getMembershipFor({ personId });
    return Boolean(membership?.includesWebinarHost() || membership?.includesWebinarPanelist());
  }

  /** Those who shape a meeting may: speakers, hosts and administrators, not its audience. */
  canEditSurveys(personId: string | null | undefined): boolean {
    if (!personId) return false;
    const { communityId } = this;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    // An administrator needs no membership in the meeting, but the profile must not be removed.
    if (profiles.findOne({ personId, communityId, removedAt: null })?.isAdmin()) return true;
    const roles = this.getMembershipFor({ personId })?.getRoles() ?? [];
    // A role that is not a system one is enough by itself; a system role must be enabled for
    // hosts. Without a membership the list is empty and the answer is false.
    return roles.some(({ isSystem, enabledForWebinarHost }) => !isSystem || enabledForWebinarHost);
  }

  /**
   * Memberships without a person drop out, since flatMap turns their empty list into nothing: "a",
   * undefined, "b" becomes ["a", "b"].
   */
  peopleIds(): string[] {
    return this.memberships({ personId: 1 }).flatMap(({ personId }) => personId ?? []);
  }

  peopleWithRole(key: RoleKey, personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields });
  }

  peopleWithRoles(key: readonly RoleKey[], personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields }, "$in");
  }

  /** The people with any other role; they may have these besides. */
  peopleWithoutRoles(key: readonly RoleKey[], personFields?: FieldChoice): Person[] {
    return peopleWithRoleKey({ ...this.#identity(), key, personFields }, "$nin");
  }

  #identity(): Readonly<{ meetingId: string; communityId: string }> {
    return { meetingId: this._id, communityId: this.communityId };
  }

  getSpeakersAndAttendees({ personFields }: Readonly<{ personFields?: FieldChoice }> = {}): Person[] {
    return this.peopleWithRoles([ROLES_KEYS.SPEAKER, ROLES_KEYS.ATTENDEE], personFields);
  }

  getRequestorPeople(personFields?: FieldChoice): Person[] {
    return this.peopleWithRole(ROLES_KEYS.REQUESTOR, personFields);
  }

  hasMembershipsRequestor(): boolean {
    return this.getMemberships({ withRoleKey: ROLES_KEYS.REQUESTOR, count: true }) > 0;
  }

  /**
   * The result follows the profiles, not the memberships: somebody without a profile in this
   * community is missing, and the order need not be that of the list handed in.
   */
  #profilesOf(memberships: readonly Membership[]): Profile[] {
    const personId = { $in: memberships.map((membership) => membership.personId) };
    const { communityId } = this;
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find({ personId, communityId }).fetch();
  }

  getPeopleProfiles(): Profile[] {
    return this.#profilesOf(this.memberships());
  }

  /** Who takes part in one of these roles; without any role that is nobody. */
  getSpeakersProfiles(withRoleKeys: readonly string[] = [ROLES_KEYS.SPEAKER]): Profile[] {
    // The check can't be left to getMemberships, which takes an empty list as no condition and
    // would return listeners as speakers.
    return withRoleKeys.length > 0 ? this.#profilesOf(this.getMemberships({ withRoleKeys })) : [];
  }

  getMemberProfilesAndTheirRoles(): Readonly<{
    profile: Profile;
    meetingMembership: Membership | undefined;
  }>[] {
    const memberships = this.getMemberships();
    // Pairs are made by person, because the profiles come in an order of their own. If somebody
    // had two memberships, the later one in the list would win.
    const byPerson = new Map(memberships.map((membership) => [membership.personId, membership]));
    return this.#profilesOf(memberships).map((profile) => ({
      profile,
      meetingMembership: byPerson.get(profile.personId),
    }));
  }

  /** Without end where nobody has set a capacity. `membershipsCount` holds those who wait for a seat, too. */
  seatsLeft(): number {
    const { capacity, membershipsCount = 0, waitListCount = 0 } = this;
    // With a capacity of 300, 310 memberships and 15 of them waiting, 295 seats are taken and 5
    // are left. Where more are seated than the capacity allows, the result is 0, not negative. A
    // capacity of 0 counts as none set.
    return capacity ? Math.max(capacity - (membershipsCount - waitListCount), 0) : Infinity;
  }

  isOverCapacity(): boolean {
    // A meeting without a capacity is never full, as Infinity is not 0.
    return this.seatsLeft() === 0;
  }

  /** Who comes now has to wait until a seat is free. */
  isWaitListOnly(): boolean {
    // For a full meeting exactly one of this and checkIsAtCapacity is true; while seats are left,
    // both are false.
    return Boolean(this.enabledForWaitList) && this.isOverCapacity();
  }

  /** Nobody can come any more, not even to wait. */
  checkIsAtCapacity(): boolean {
    return !this.enabledForWaitList && this.isOverCapacity();
  }

  /** What a session has left behind can be for those alone who took part: then nobody joins it once it is over. */
  isClosedToNewcomers(): boolean {
    return Boolean(this.community()?.restrictContentAfterMeeting) && this.hasEnded();
  }

  shouldShowCapacityToAttendees(): boolean {
    return Boolean(this.capacity) && !this.isPrivate;
  }

  hasCheckInData(): boolean {
    return Boolean(this.checkInsCount || this.checkOutsCount);
  }

  checkMembershipCanBeCreated(source: Profile | null | undefined): boolean {
    // A full meeting with a wait list passes this check, so the permissions still decide about
    // those who would have to wait.
    if (this.checkIsAtCapacity()) return false;
    return getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
      communityId: this.communityId,
      source,
      action: CRUD.CREATE,
      target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
      options: { group: GROUPS.MEETINGS, context: { meeting: this } },
    });
  }
}
