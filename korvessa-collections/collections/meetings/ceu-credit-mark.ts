/*
 * Keeps a flag on the community that tells whether a meeting of it gives continuing-education
 * credits. Setting it writes only where it is not yet true; clearing first looks for another
 * meeting with credits and then unsets the field, so these two functions leave it either true or
 * absent.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Owned = Readonly<{ _id: string; communityId: string }>;

const QUIETLY = { noHooks: true, pushToRedis: false };

/** Members look for their credits where there are any. */
export function setCeuCreditMark({ communityId }: Owned): void {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const selector = { _id: communityId, hasMeetingWithCeuCredit: { $ne: true } };
  communities.update(selector, { $set: { hasMeetingWithCeuCredit: true } }, QUIETLY, buildNoopThrow());
}

/** Takes the mark away when no other meeting of the community gives credits. */
export function clearCeuCreditMark({ _id, communityId }: Owned): void {
  // The meeting itself is left out, so it does not matter whether it is still stored with its
  // credits.
  const others = { communityId, _id: { $ne: _id }, ceuCredit: { $gt: 0 } };
  if (getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(others, { fields: { _id: 1 } })) return;
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const selector = { _id: communityId, hasMeetingWithCeuCredit: true };
  communities.update(selector, { $unset: { hasMeetingWithCeuCredit: "" } }, QUIETLY, buildNoopThrow());
}
