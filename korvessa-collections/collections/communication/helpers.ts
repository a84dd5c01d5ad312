import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";

type Layout = Readonly<{ content: string }>;

let standardLayoutOf: ((communityId: string) => Layout) | undefined;

/** Says how a community's e-mails look unless it has changed that. Until somebody does, layouts stay as they are. */
export function layOutCampaignsWith(layoutOf: (communityId: string) => Layout): void {
  standardLayoutOf = layoutOf;
}

const layouts = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);

/** Gives layouts the look that the community's e-mails have by themselves. */
export function resetContentLayout(layoutsIds: readonly string[], communityId: string): void {
  const layout = standardLayoutOf?.(communityId);
  if (!layout) return;
  const selector = { _id: { $in: layoutsIds }, communityId };
  layouts().update(selector, { $set: { content: layout.content } }, { multi: true });
}

/** Does so after the community has changed its theme. */
export function resetContentLayoutByCommunity(communityId: string): void {
  const layout = layouts().findOne({ communityId, name: { $eq: CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN } });
  if (layout) resetContentLayout([layout._id], communityId);
}
