import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SharedAnswer } from "./shared-answer";
import { textsOf } from "./viewer";

const picturesOf = new SharedAnswer((plans: Readonly<{ communityId: string; visible?: false }>) =>
  textsOf(COLLECTIONS_NAMES.MAPS, plans, "overlayImageId"),
);

/** All pictures but those of the floor plans that somebody may not see. */
export function withoutHiddenPlans(communityId: string | undefined, mayReadPlans: boolean): Selector {
  const hidden = communityId
    ? picturesOf.of({ communityId, ...(mayReadPlans && { visible: false as const }) })
    : [];
  return hidden.length > 0 ? { _id: { $nin: hidden } } : {};
}
