/*
 * Gives an account its text for the search and finds the records around it: its communities, its
 * container and the user who looks after it. Each lookup asks the collection anew and nothing is
 * kept on the record, so callers that need a result twice should hold on to it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type User from "korvessa-collections/models/users/user";
import { collectedRecordOf } from "korvessa-collections/models/record";
import accountSchema from "korvessa-schema/models/account";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A customer, to whom communities belong. */
export default class Account extends mix(
  collectedRecordOf(accountSchema),
  createsSearchEntries(),
  searchable(),
) {
  override buildSearchEntryValue(): RawEntry {
    // A missing name or id is dropped before joining, so an account with only the name "Acme"
    // gives "Acme", without a trailing space.
    return { value: [this.companyName, this.happinessOwnerId].filter(Boolean).join(" ") };
  }

  override buildSearchCache(): SearchEntry[] {
    return this.toSearchCacheEntry();
  }

  /** The latest event first. */
  communities(): Community[] {
    const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
    // Only fields that everybody may read are loaded; the others are missing from the communities
    // returned.
    const fields = communities.readableFields("everyone");
    return communities.find({ accountId: this._id }, { fields, sort: { startsAt: -1 } }).fetch();
  }

  getContainer(): Community | undefined {
    return getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneContainerByAccountId(this._id);
  }

  hasContainer(): boolean {
    return this.getContainer() !== undefined;
  }

  /** Who looks after the customer: a user, or only their name. */
  getHappinessOwner(): User | string | undefined {
    const { happinessOwnerId } = this;
    // Without an id no user is looked up, and the variable then holds that empty id itself.
    const user = happinessOwnerId && getCollection(COLLECTIONS_NAMES.USERS).findOne(happinessOwnerId);
    // Hence || and not ??: an empty id, like a user who is not found, has to give way to the
    // stored name.
    return user || this.happinessOwner;
  }
}
