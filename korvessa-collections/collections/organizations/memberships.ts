/*
 * Keeps the rows that place people at an organisation's booth, and lets changes of those rows flow
 * on to the people. The public methods add, remove and list rows; the hooks then call followStaff
 * on the server for whoever gained, changed or lost one, while nameBooth is called for a booth
 * that the organisers chose. A removal saves its rows in the hook context beforehand, because
 * afterwards they can't be queried.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeRemove,
} from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { followStaff, nameBooth } from "korvessa-collections/collections/organizations/staff";
import { mix } from "korvessa-collections/helpers/mix";
import OrganizationMembership from "korvessa-collections/models/organizations/membership";
import { organizationsMembershipsQueryBuilders } from "korvessa-collections/query-builders/organizations/memberships/memberships";
import { organizationMembershipSchema } from "korvessa-schema/models/organizations/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

type Members = Readonly<{ communityId: string; organizationId: string; peopleIds: readonly string[] }>;

/** Those whom the organisers place at a booth work for it from then on, whatever other one they have helped. */
type Placed = Members & Readonly<{ isByOrganizers?: boolean }>;

/** Who stands at which company's booth. */
class OrganizationMemberships extends mix(
  stored({
    name: COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
    schema: organizationMembershipSchema,
    record: OrganizationMembership,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  persistable,
  redisNamespaceble,
  collectionEnhanceable(),
  trackable(["personId"]),
  methodCacheable({}, "findFetch"),
  queryable2(organizationsMembershipsQueryBuilders),
) {
  /** Makes people staff of an organisation in a community. Who is already stays so. */
  addMembers({ communityId, organizationId, peopleIds, isByOrganizers = false }: Placed): void {
    atomic(() => {
      for (const personId of uniq(peopleIds)) {
        const membership = { communityId, organizationId, personId };
        // A row that exists is kept, so its id and fields survive a repeated call and no insert
        // hook runs.
        if (!this.findOne(membership)) this.insert(membership);
        // Runs for existing staff too: organisers can move somebody to a booth where they already
        // helped.
        if (isByOrganizers) nameBooth({ communityId, personId }, organizationId);
      }
    });
  }

  /** Takes people from an organisation's staff in a community; without an organisation, from that of all. */
  removeMemberships(
    communityId: string,
    organizationId: string | null | undefined,
    peopleIds: readonly string[],
  ): number {
    const personId = { $in: peopleIds };
    // With no organizationId the spread adds no key, so the selector matches the people's rows at
    // every booth of the community. An empty peopleIds matches nobody, since $in then has nothing
    // to match.
    return this.remove({ communityId, personId, ...(organizationId && { organizationId }) }, { communityId });
  }

  /**
   * One entry for each row, including people whose profile is gone or does not exist yet;
   * getPresentIds narrows this down.
   */
  getPeopleIds({ organizationId, communityId }: Omit<Members, "peopleIds">): string[] {
    return this.find({ organizationId, communityId }).map(({ personId }) => personId);
  }

  /**
   * Who works there now. Some who help there work for another booth, and have the rights of that one alone: they stand for
   * this one only when nobody else does.
   */
  getPresentIds({ organizationId, communityId }: Omit<Members, "peopleIds">): string[] {
    const personId = { $in: this.getPeopleIds({ organizationId, communityId }) };
    // A null removedAt in the selector matches profiles where the field is null or missing. The
    // projection has to cover the two fields that are read below.
    const people = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
      .find({ communityId, personId, removedAt: null }, { fields: { personId: 1, staffOrganizationId: 1 } })
      .fetch();
    const own = people.filter(({ staffOrganizationId }) => staffOrganizationId === organizationId);
    // For booth A, with p1 of booth A and p2 of booth B, the answer is [p1]; once p1 is gone it is
    // [p2]. A booth without present staff gives an empty list.
    return (own.length > 0 ? own : people).map((profile) => profile.personId);
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    this.#follow([id]);
    super.afterInsert(id, document, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    const { changedIds = [], prevValues = {} } = context;
    // This covers the person whom the row names now. The loop below covers the one it named
    // before, to whom this row no longer leads.
    this.#follow(changedIds);
    for (const { _id, communityId, organizationId, personId } of this.find({
      _id: { $in: changedIds },
    }).fetch()) {
      const former = prevValues[_id]?.["personId"];
      // When a row goes from Ann to Eve, followStaff runs once more with the same booth and Ann's
      // id, so that her profile stops naming a booth she has left.
      if (isServer && typeof former === "string" && former !== personId)
        followStaff({ communityId, organizationId, personId: former });
    }
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // Read before the removal, while the selector still finds the rows; afterRemove takes them
    // from the context.
    context["former"] = this.find(selector).fetch();
    return super.beforeRemove(selector, options, context);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    const { former } = context;
    // Array.isArray skips a missing list. forEach also passes the index and the array, so a second
    // parameter added to followStaff would receive those.
    if (isServer && Array.isArray(former)) former.forEach(followStaff);
    super.afterRemove(selector, options, result, context);
  }

  #follow(ids: readonly string[]): void {
    if (isServer)
      this.find({ _id: { $in: ids } })
        .fetch()
        .forEach(followStaff);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "organizations-memberships": OrganizationMemberships;
  }
}

const OrganizationMembershipsCollection = builder(
  OrganizationMemberships,
  COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
);

export default OrganizationMembershipsCollection;
