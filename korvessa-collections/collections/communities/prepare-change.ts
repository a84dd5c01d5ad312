import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { SLUG_REFUSED } from "korvessa-collections/collections/communities/slugs";
import { sluggify } from "korvessa-schema/types/helpers/domain-slug";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A slug as it can stand in an address. */
export function withSlug(modifier: Modifier): Modifier {
  const operator = modifier.$set ? "$set" : "$setOnInsert";
  const values = modifier[operator];
  const given = textOf(values, "slug");
  if (!given) return modifier;
  const slug = sluggify(given);
  if (!slug) throw new MethodError(SLUG_REFUSED, `Nothing of the slug "${given}" can stand in an address`);
  return { ...modifier, [operator]: { ...values, slug } };
}

/** Mails that come in the name of the event go on doing so when it gets another. */
export function withSenderName(modifier: Modifier, communities: readonly Document[]): Modifier {
  const name = textOf(modifier.$set, "name");
  const isSender = communities.some((community) => community["fromName"] === community["name"]);
  return name && isSender ? { ...modifier, $set: { fromName: name, ...modifier.$set } } : modifier;
}

/** Numbers the tracks of a community, which then order the meetings of a time block. */
export function numberTracks(communityId: string): void {
  const ofMeetings = { communityId, collectionName: COLLECTIONS_NAMES.MEETINGS };
  const attribute = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findOne({
    ...ofMeetings,
    isColorCoding: true,
  });
  if (!attribute?.labelSetId) return;
  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const tracks = labels.find({ ...ofMeetings, labelSetId: attribute.labelSetId }, { sort: { position: 1 } });
  for (const [position, { _id }] of tracks.fetch().entries())
    labels.update(_id, { $set: { position } }, { communityId, noHooks: true });
}
