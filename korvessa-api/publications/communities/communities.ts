import { getCollection } from "korvessa-platform/collection/registry";
import type { PublishedCursor } from "korvessa-platform/publications/publish";
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, IMAGES } = COLLECTIONS_NAMES;

publication("communities/communities#byId", ({ viewer: { communityId }, select }) =>
  select(COMMUNITIES, { _id: communityId }),
);

/** The pictures by which events are known belong to these events, and everybody may see them. */
function picturesOf(communitiesIds: readonly string[], ids: readonly string[]): PublishedCursor {
  const images = getCollection(IMAGES);
  const selector = { _id: { $in: ids }, communityId: { $in: communitiesIds }, removedAt: null };
  const fields = images.readableFields("everyone") ?? { _id: 1 };
  return { cursor: images.find(selector, { fields }), fields };
}

/** The events of an account. Who chooses among them need not be in one yet. */
publication("communities/communities#bySearch", ({ find }) => {
  const events = find(COMMUNITIES, "search");
  const shown = [...events.values("logoImageId"), ...events.values("eventPickerBannerImageId")];
  return [events, picturesOf(events.values(), shown)];
});
