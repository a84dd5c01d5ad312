/*
 * Describes people for the search index, one document for each profile. The relation makes
 * profiles the main collection, and build turns a stored profile into ids, labels and registration
 * dates.
 */
import { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { USERS_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";

export { USERS_ES_INDEX_NAME };

/** Who takes part in an event. The platform's own staff does not count. */
export const UsersESIndex = new ElasticSearchIndex({
  name: USERS_ES_INDEX_NAME,
  collections: [
    new ElasticSearchRelation({
      name: COLLECTIONS_NAMES.PEOPLE_PROFILES,
      isMain: true,
      fields: ["labelsIds", "membership"],
    }),
  ],
  // The record is wrapped in a Profile first, and the values are read from that rather than from
  // the raw document.
  build(document) {
    const { _id: profileId, personId, communityId, labelsIds, createdAt, membership } = new Profile(document);
    if (membership?.isKorvessaAdmin) return {};
    // A profile without membership still gets a document; its three dates are then undefined.
    const { firstRegisteredAt, firstAndroidLoginAt, firstIOSLoginAt } = membership ?? {};
    return {
      profileId,
      personId,
      communityId,
      labelsIds,
      createdAt,
      firstRegisteredAt,
      firstAndroidLoginAt,
      firstIOSLoginAt,
    };
  },
});
