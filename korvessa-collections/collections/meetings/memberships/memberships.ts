/*
 * Stores who takes part in which meeting and ties the consequences of each write to the
 * collection's hooks. Before a write the hooks settle roles and check the room; after it, on the
 * server alone, they hand Membership models to the functions from consequences. An update with
 * known previous values is followed as a change, one without them as a joining. Answers given
 * through updateRole pass through the same update, and may then call the meeting off or bring it
 * back. The two lookups at the end resolve role keys to a community's role ids first, then query
 * by those ids.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { bringBack, callOffLonely } from "korvessa-collections/collections/meetings/left-alone";
import { canCreateOrThrow } from "korvessa-collections/collections/meetings/memberships/admission";
import { checkIn } from "korvessa-collections/collections/meetings/memberships/check-in";
import {
  clearUpAfter,
  followChange,
  followJoining,
  followLeaving,
  repair,
} from "korvessa-collections/collections/meetings/memberships/consequences";
import { computeCeuCredits } from "korvessa-collections/collections/meetings/memberships/credits";
import { withSeat, withSeatForUpsert } from "korvessa-collections/collections/meetings/memberships/joining";
import { checkRoom } from "korvessa-collections/collections/meetings/memberships/location";
import {
  findMembershipsMissingZoomData,
  reprocessMembershipsMissingZoomData,
} from "korvessa-collections/collections/meetings/memberships/zemlo";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { gamifiable } from "korvessa-collections/collections/mixins/gamifiable";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeRemove,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import { mix } from "korvessa-collections/helpers/mix";
import Membership from "korvessa-collections/models/meetings/membership";
import * as membershipsQueries from "korvessa-collections/query-builders/meetings/memberships";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { get } from "korvessa-vendor/lodash";

/** Who takes part in which meeting, and as what. */
class MembershipsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
    schema: membershipSchema,
    record: Membership,
    associations: {
      meeting: COLLECTIONS_NAMES.MEETINGS,
      person: COLLECTIONS_NAMES.PEOPLE,
      roles: COLLECTIONS_NAMES.MEETINGS_ROLES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(),
  gamifiable(["JOIN_MEETING", "REQUEST_PRIVATE_MEETING", "ACCEPT_PRIVATE_MEETING"]),
  webhookable(),
  redisNamespaceble,
  queryable2(membershipsQueries),
  persistable,
  removable,
) {
  /** Who comes without a role gets the usual one, and waits when the meeting is full. */
  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    // The room is checked last, against the roles that withSeat has settled. Checking the document
    // as it was given would miss a role added on the way.
    const membership = withSeat(super.beforeInsert(document, options, context));
    checkRoom([membership], membership["rolesIds"]);
    return membership;
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    // Reads the record back, so that followJoining gets a model of what was stored, not the plain
    // document that was passed in.
    const membership = this.findOne(id);
    if (isServer && membership) followJoining(membership);
  }

  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    // Only the first matched id counts here. When nothing matches it is undefined, and
    // withSeatForUpsert is then told of no existing membership.
    const [id] = context.changedIds ?? [];
    const modifier = options.upsert
      ? withSeatForUpsert(selector, given, id === undefined ? undefined : this.findOne(id))
      : given;
    // Sketches the record that an upsert would create, with later spreads winning: a role in
    // $setOnInsert replaces one in the selector, and one in $set replaces both.
    const written = { ...selector, ...modifier.$setOnInsert, ...modifier.$set };
    const present = this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } });
    // With no stored record to look at, the sketch stands in for it. The second argument is
    // undefined when the update leaves the roles alone.
    checkRoom(present.length > 0 ? present : [written], modifier.$set?.["rolesIds"]);
    // The mark is added before the inherited hooks run, so they see the same modifier that goes on
    // from here.
    return super.beforeUpdate(selector, withReadyMark(modifier), options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    const { prevValues = {}, changedIds = [] } = context;
    if (isServer)
      for (const _id of changedIds) {
        // Each record is read anew after the write; one that can no longer be found is skipped
        // without stopping the rest.
        const found = this.findOne(_id);
        if (!found) continue;
        // The previous values are keyed by id, so the id is put in explicitly to make a complete
        // model for comparison.
        const previous = prevValues[_id] && new Membership({ ...prevValues[_id], _id }, this);
        // Repair comes first, and what it returns is compared with the previous state, not the
        // record as found.
        const membership = repair(found);
        if (previous) followChange(membership, previous);
        else followJoining(membership);
      }
    // The inherited hooks run after the consequences here, the other way round from afterInsert.
    super.afterUpdate(selector, modifier, options, result, context);
  }

  /** Nobody leaves a meeting that is for everybody: then all that were to be removed stay. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // Fetched while the records still exist, because clearUpAfter needs them. The check covers the
    // whole list before any clearing up, so one mandatory meeting stops the removal with nothing
    // touched. Only an explicit false for checkMandatory skips it; leaving the option out does
    // not.
    const memberships = this.find(selector).fetch();
    if (options["checkMandatory"] !== false && memberships.some((each) => each.getMeeting()?.mandatory))
      throw new MethodError(NOT_ALLOWED_ERROR, "Cannot remove membership to mandatory meeting");
    if (isServer) for (const membership of memberships) clearUpAfter(membership);
    return super.beforeRemove(selector, options, context);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // The models are built from the removed items kept in the context, and go to followLeaving as
    // one list, which is empty if none were recorded.
    if (isServer) followLeaving((context.removedItems ?? []).map((each) => new Membership(each, this)));
  }

  /** Changes somebody's own answer: they accept, decline, call off. Nothing changes where the meeting cannot take place. */
  updateRole(
    key: RoleKey,
    {
      communityId,
      membershipId,
      personId,
    }: Readonly<Record<"communityId" | "membershipId" | "personId", string>>,
  ): number {
    const rolesIds = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findRolesIdsByKey([communityId], key);
    // All three ids must match, so a membershipId that belongs to another person or community
    // changes nothing.
    const own = { _id: membershipId, personId, communityId };
    const isRefusal = key === ROLES_KEYS.DECLINED || key === ROLES_KEYS.CANCELED;
    // Keeps the answer and what it does to the meeting in one atomic step.
    return atomic(() => {
      const changed = this.update(own, { $set: { rolesIds } });
      const meeting = isServer ? this.findOne(own)?.getMeeting() : undefined;
      // Where none of them has asked, as when the organisers have arranged it, whoever is left would wait there alone.
      if (!meeting || meeting.hasMembershipsRequestor()) return changed;
      // Declining and cancelling count as refusals; any other role key leads to bringBack.
      if (isRefusal) callOffLonely([meeting._id]);
      else bringBack(meeting);
      return changed;
    });
  }

  /** The meetings to which the person comes, as far as they have answered. */
  getActiveOrPendingMeetingsIds(communityId: string, personId: string): string[] {
    const { CANCELED, DECLINED } = ROLES_KEYS;
    const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
    // A membership with at least one of these roles drops out, even if it has others too. If the
    // community has neither role the list is empty and excludes nothing.
    const $nin = roles.findRolesIdsByKey([communityId], { $in: [CANCELED, DECLINED] });
    const selector = { personId, communityId, rolesIds: { $nin } };
    // Memberships without a meetingId add nothing to the result.
    return this.find(selector, { fields: { meetingId: 1 } })
      .fetch()
      .flatMap(({ meetingId }) => meetingId ?? []);
  }

  /** In how many meetings, private or not, the person has this role alone. Those that were called off don't count. */
  getRoleCount({
    communityId,
    personId,
    roleKey,
    isPrivateMeeting,
  }: Readonly<{
    communityId: string;
    personId: string;
    roleKey: RoleKey;
    isPrivateMeeting: boolean;
  }>): number {
    const rolesIds = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findRolesIdsByKey(
      [communityId],
      roleKey,
    );
    // Without this return, the query below would look for memberships whose role list is empty.
    if (rolesIds.length === 0) return 0;
    // The array is matched as a whole, not by its elements: with ["r1"], a membership holding
    // ["r1", "r2"] is not found. This is what limits the count to people with this role alone.
    const held = this.find({ personId, communityId, rolesIds }, { fields: { meetingId: 1 } });
    const _id = { $in: held.map(({ meetingId }) => meetingId) };
    // Meetings that lack the isPrivate field count as not private, which a plain false would miss.
    // The null conditions below likewise match both missing and null dates.
    const isPrivate = isPrivateMeeting || { $ne: true };
    const counted = { _id, isPrivate, canceledAt: null, removedAt: null };
    return getCollection(COLLECTIONS_NAMES.MEETINGS).find(counted).count();
  }

  /**
   * These functions live in modules of their own and become instance fields. A subclass method of
   * the same name would be hidden by the field, so replacing one takes another field.
   */
  readonly canCreateOrThrow = canCreateOrThrow;
  readonly checkIn = checkIn;
  readonly computeCeuCredits = computeCeuCredits;
  readonly findMembershipsMissingZoomData = findMembershipsMissingZoomData;
  readonly reprocessMembershipsMissingZoomData = reprocessMembershipsMissingZoomData;
}

/** A way into the live meeting has come: members see that they can enter. */
function withReadyMark(modifier: Modifier): Modifier {
  const { $set } = modifier;
  const links = ["externalWebinar.joinUrl", "externalWebinar.startUrl"];
  // A link may arrive under a dotted key, {"externalWebinar.joinUrl": "x"}, or nested,
  // {externalWebinar: {joinUrl: "x"}}; both are recognised. An empty or null link does not count.
  const hasLink = isServer && links.some((path) => $set?.[path] ?? get($set, path));
  // Builds a new modifier and leaves the caller's untouched. The mark is only ever raised here: an
  // update that clears the links does not take it back.
  return hasLink ? { ...modifier, $set: { ...$set, externalWebinarIsReady: true } } : modifier;
}

/**
 * Adds the class to the registry's interface by declaration merging, which affects type checking
 * and has no effect at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-memberships": MembershipsCollection;
  }
}

const Memberships = builder(MembershipsCollection, COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);

export default Memberships;
