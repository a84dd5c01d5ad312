import { getCollection } from "korvessa-platform/collection/registry";
import { Provided } from "korvessa-utilities/common/provided";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";

/** How a community's e-mails look unless it has changed that. */
export const standardLayout = new Provided<(communityId: string) => Readonly<{ content: string }>>(
  "the standard layout of campaigns",
);

/** Gives a community the layouts and system templates that it has not had yet. */
export const communicationSetUp = new Provided<(communityId: string) => void>(
  "the first layouts and templates of campaigns",
);

const layouts = () => getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);

/** Gives layouts the look that the community's e-mails have by themselves. */
export function resetContentLayout(layoutsIds: readonly string[], communityId: string): void {
  const { content } = standardLayout.get()(communityId);
  layouts().update({ _id: { $in: layoutsIds }, communityId }, { $set: { content } }, { multi: true });
}

/** Does so after the community has changed its theme. */
export function resetContentLayoutByCommunity(communityId: string): void {
  const layout = layouts().findOne({ communityId, name: { $eq: CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN } });
  if (layout) resetContentLayout([layout._id], communityId);
}
