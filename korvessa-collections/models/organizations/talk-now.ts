/*
 * Represents one call to a booth, tells whether it has waited too long, and makes it searchable by
 * the people in it. The names come from the profiles of caller and responder in the call's own
 * community, are joined into one text, and pass through toSearchCacheEntry into the search cache.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { organizationTalkNowSchema } from "korvessa-schema/models/organizations/talk-now";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TALK_NOW_STAFF_WAIT_PERIOD } from "korvessa-utilities/constants/talk-now";

/** A call to the staff of a booth. */
export default class OrganizationTalkNow extends mix(
  collectedRecordOf(organizationTalkNowSchema),
  communityOwned(),
  createsSearchEntries(),
  searchable(),
) {
  getCallerProfile(): Profile | undefined {
    return this.#profileOf(this.personId);
  }

  /**
   * Without a person id, as when nobody has responded, it returns undefined and makes no query.
   */
  #profileOf(personId: string | undefined): Profile | undefined {
    const { communityId } = this;
    return personId
      ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId })
      : undefined;
  }

  /** Whether it has rung for longer than a community gives its booths to answer. */
  isOverStaffWaitPeriod(): boolean {
    // `??` lets a community set the period to 0, which `||` would replace by the default.
    const seconds = this.community()?.talkNowStaffWaitPeriod ?? TALK_NOW_STAFF_WAIT_PERIOD;
    // With 30 seconds, a call made at 12:00:00 is over the period after 12:00:30, not at that very
    // moment.
    return moment(this.createdAt).add(seconds, "seconds").isBefore();
  }

  /** The booth's list of calls is searched for who has called, and for who was called. */
  override buildSearchEntryValue(): RawEntry {
    const people = [this.getCallerProfile(), this.#profileOf(this.responderId)];
    // A missing profile adds nothing, not even a space. If both are missing the text is empty, and
    // toSearchCacheEntry makes no entry of it.
    return { value: people.flatMap((profile) => profile?.getFullName() ?? []).join(" ") };
  }

  override buildSearchCache(): SearchEntry[] {
    return this.toSearchCacheEntry();
  }
}
