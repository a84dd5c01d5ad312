/*
 * Describes a company within one community: its staff, its counts of leads and the text it is
 * searched by. Most of its behaviour comes from the mixins, and the schema leaves out labels,
 * roles and location, for which there are mixins of their own. The pair of `communityId` and
 * `organizationId` is the key to the rest: memberships and leads are both selected by it, and
 * people are reached through the memberships.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import hasLabels from "korvessa-collections/models/mixins/has-labels";
import hasLocation from "korvessa-collections/models/mixins/has-location";
import hasPhoto from "korvessa-collections/models/mixins/has-photo";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type { RawEntry } from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type OrganizationMembership from "korvessa-collections/models/organizations/membership";
import type Organization from "korvessa-collections/models/organizations/organization";
import type Person from "korvessa-collections/models/people/person";
import profile from "korvessa-collections/models/profiles/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { getSearchByLeadType } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_TYPES, type LeadType } from "korvessa-utilities/constants/leads";
import { DEFAULT_ORGANIZATION_IMAGE_URL } from "korvessa-utilities/constants/organizations";

/** A company as it takes part in one community. */
export default class OrganizationProfile extends mix(
  collectedRecordOf(organizationProfileSchema.omit("labels", "roles", "location")),
  communityOwned(),
  hasLabels(),
  createsSearchEntries(),
  searchable(),
  profile(),
  hasPhoto({ defaultUrl: DEFAULT_ORGANIZATION_IMAGE_URL }),
  hasRoles(),
  hasLocation(),
) {
  organization(): Organization | undefined {
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne(this.organizationId);
  }

  getFullName(): string | undefined {
    return this.name;
  }

  /**
   * Another name for `community`, which does the lookup.
   */
  getCommunity(): Community | undefined {
    return this.community();
  }

  /** The staff of its booth. */
  memberships(): OrganizationMembership[] {
    // Both ids are needed: the organisation alone would bring in its staff from other communities.
    const { communityId, organizationId } = this;
    const memberships = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
    return memberships.find({ communityId, organizationId }).fetch();
  }

  people(): Person[] {
    const ids = this.memberships().map(({ personId }) => personId);
    // With no staff the answer is known, so the query is skipped. A person with two memberships
    // puts the same id into `$in` twice but is still found once, and the result need not follow
    // the order of the memberships.
    return ids.length > 0
      ? getCollection(COLLECTIONS_NAMES.PEOPLE)
          .find({ _id: { $in: ids } })
          .fetch()
      : [];
  }

  /** Counts who has sought contact, and who has only looked. The organisation's own staff does not count. */
  updateCounts(): void {
    // Both numbers are counted anew from the leads and not raised by one, so running this again
    // corrects them and cannot count a lead twice.
    const { _id, communityId, organizationId } = this;
    const leads = getCollection(COLLECTIONS_NAMES.LEADS);
    // The two counts differ in `searchBy` alone. Community, organisation and `noStaff` are the
    // same for both, which keeps the numbers comparable.
    const count = (type: LeadType): number =>
      leads
        .findBy("search", {
          communityId,
          organizationId,
          noStaff: true,
          searchBy: getSearchByLeadType(type),
        })
        .count();
    const $set = {
      activesCount: count(LEAD_TYPES.ACTIVE.value),
      passivesCount: count(LEAD_TYPES.PASSIVE.value),
    };
    // Both counts go into one update, so they change together. It is written with `noHooks`, as
    // the counts are derived from the leads and are not an edit of the profile.
    getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).update(
      _id,
      { $set },
      { noHooks: true, communityId },
      buildNoopThrow(),
    );
  }

  /**
   * Called by toSearchCacheEntry, which puts the text in lower case, strips markup, cuts it to the
   * length limit and drops blank values. The name can therefore be passed on as it is stored.
   */
  override buildSearchEntryValue(options: Readonly<{ systemAttribute?: unknown }>): RawEntry[] {
    return this.baseBuildSearchEntryValue(options, [this.name]);
  }
}
