/*
 * Answers questions about one community member from the record's own fields, its labels and
 * lookups in other collections. The base classes copy the document's fields onto the instance, and
 * search text runs from buildSearchEntryValue through baseBuildSearchEntryValue to attributes,
 * which reads a cache that the profiles share. updateCounts stores the number that
 * cannotRequestPrivateMeeting compares with the limit from the labels, so that check is as fresh
 * as the last stored count.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import { mix } from "korvessa-collections/helpers/mix";
import type Label from "korvessa-collections/models/labels/label";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import formattedTimestamps from "korvessa-collections/models/mixins/formatted-timestamps";
import hasLabels from "korvessa-collections/models/mixins/has-labels";
import hasPhoto from "korvessa-collections/models/mixins/has-photo";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type { RawEntry } from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { fullNameAndCompany } from "korvessa-collections/models/people/full-name-and-company";
import type Person from "korvessa-collections/models/people/person";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import profile from "korvessa-collections/models/profiles/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import profileSchema from "korvessa-schema/models/people/profile";
import { memberOf } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { WHEN } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

export { fullNameAndCompany };

/**
 * Entries are keyed by collection, community and selector, not by person, so profiles of one
 * community reuse each other's lookups.
 */
const attributesCache = new ResultCache<readonly Attribute[]>({
  keyPrefix: "people-attributes",
  size: 1000,
  ttl: 1500,
});

/**
 * A match runs to the next whitespace on both sides and takes punctuation along: `Desk <a@b>, hall
 * 2` loses `<a@b>,` whole. The g flag makes replace remove each match, not just the first.
 */
const EMAIL_ADDRESSES = /\S+@\S+/g;

/** A person as they take part in one community. */
export default class Profile extends mix(
  collectedRecordOf(profileSchema.omit("labels", "roles", "meetings")),
  communityOwned(),
  hasLabels(),
  createsSearchEntries(),
  searchable(),
  profile(),
  hasPhoto({ defaultUrl: DEFAULT_PROFILE_IMAGE_URL }),
  hasRoles(),
  formattedTimestamps(),
) {
  // Every community has these among its own fields.
  declare readonly title?: string | undefined;
  /**
   * `declare` adds only the type; a real field would be initialised after the base constructor has
   * copied the document and could reset the value to undefined.
   */
  declare readonly companyName?: string | undefined;

  person(): Person | undefined {
    return getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(this.personId);
  }

  primaryEmail(): string | undefined {
    return this.person()?.primaryEmail();
  }

  getFullName({ companyName = false }: Readonly<{ companyName?: boolean }> = {}): string {
    const { firstName, lastName } = this;
    return fullNameAndCompany({
      firstName,
      lastName,
      companyName: companyName ? this.companyName : "",
    }).trim();
  }

  isAdmin(): boolean {
    return Boolean(this.membership?.isAdmin);
  }

  isOrganizationStaff(organizationId: string | readonly string[]): boolean {
    return (
      this.staffOrganizationId !== undefined && [organizationId].flat().includes(this.staffOrganizationId)
    );
  }

  /** Whoever answers the calls to a booth says themselves when they are there, in events that have such calls. */
  canBeInBoothForTalkNow(): boolean {
    if (!this.membership?.isTalkNowStaff || !this.staffOrganizationId) return false;
    const community = this.community();
    const { TALK_NOW, TRADE_SHOW } = COMMUNITY_FEATURES;
    // Each feature is asked for separately because both must be on; a community that is not found
    // makes the answer false.
    return [TALK_NOW, TRADE_SHOW].every((feature) => community?.isSomeFeatureEnabled(feature));
  }

  /** As many as each of the person's labels allows; without a limit there is none. */
  mostPrivateMeetings(): number {
    // Labels without a limit drop out through the empty array, while a limit of 0 stays and rules
    // out even the first request. Limits of 5, none and 3 give Math.min(5, 3) = 3, and no limits
    // at all give Infinity.
    return Math.min(...this.getLabels().flatMap(({ maxQuantityOfPrivateMeetings: limit }) => limit ?? []));
  }

  /** The person has asked for as many private meetings as one of their labels allows. */
  cannotRequestPrivateMeeting(): boolean {
    // A missing count is taken as 0. With a limit of 3, a count of 2 still leaves room and a count
    // of 3 does not.
    return (this.requestedPrivateMeetingCount ?? 0) >= this.mostPrivateMeetings();
  }

  /** Counts anew the private meetings that the person has asked for. */
  updateCounts(): void {
    const { _id, personId, communityId } = this;
    const requestedPrivateMeetingCount = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).getRoleCount({
      communityId,
      personId,
      roleKey: ROLES_KEYS.REQUESTOR,
      isPrivateMeeting: true,
    });
    // An unchanged number causes no write, and neither does a count of 0 on a record that has no
    // count yet.
    if (requestedPrivateMeetingCount === (this.requestedPrivateMeetingCount ?? 0)) return;
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
      _id,
      { $set: { requestedPrivateMeetingCount } },
      { noHooks: true, communityId },
    );
  }

  ribbonLabels(): Label[] {
    const { communityId } = this;
    return this.labelsByAttributeSelector(
      { communityId, isRibbons: true, type: ATTRIBUTE_TYPE_LABELS },
      ({ labelSets }) => labelSets,
    );
  }

  /** Everybody owns their profile. */
  when(source: unknown): string | undefined {
    return memberOf(source, "personId") === this.personId ? WHEN.OWNER : undefined;
  }

  override attributes(selector: Selector = {}): Attribute[] {
    // The spread hands out a new array, so a caller may sort or extend it without changing the
    // cached one; the Attribute objects inside are still shared.
    return [
      ...attributesCache.recall([this.collectionName, this.communityId, selector], () =>
        super.attributes(selector),
      ),
    ];
  }

  /** Visitors get these texts with the profile, so they hold no e-mail address. */
  override buildSearchEntryValue(options: Readonly<{ systemAttribute?: unknown }>): RawEntry[] {
    const entries = this.baseBuildSearchEntryValue(options, [this.firstName, this.lastName]);
    // Name and main text are both cleaned, and tags are kept. An entry that held only an address
    // stays in the list with an empty value.
    return entries.map((entry) => ({ ...entry, value: entry.value?.replace(EMAIL_ADDRESSES, "").trim() }));
  }
}
