import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference } from "korvessa-vendor/lodash";
import { SharedAnswer } from "./shared-answer";
import { textsOf } from "./viewer";

type Readers = Readonly<{ communityId: string; mayReadPlans: boolean }>;

/** The pictures of plans that somebody may not see, and of no other one. */
const hiddenPictures = new SharedAnswer(({ communityId, mayReadPlans }: Readers) => {
  const picturesOf = (plans: Selector) =>
    textsOf(COLLECTIONS_NAMES.MAPS, { communityId, ...plans }, "overlayImageId");
  return mayReadPlans
    ? difference(picturesOf({ visible: false }), picturesOf({ visible: { $ne: false } }))
    : picturesOf({});
});

/** All pictures but those of floor plans that somebody may not see. */
export function withoutHiddenPlans(communityId: string | undefined, mayReadPlans: boolean): Selector {
  const hidden = communityId ? hiddenPictures.of({ communityId, mayReadPlans }) : [];
  return hidden.length > 0 ? { _id: { $nin: hidden } } : {};
}
