import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import {
  baseOf,
  copyImage,
  copyOf,
  ownedBy,
} from "korvessa-collections/collections/communities/data-creators/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";

const {
  COMMUNICATION_CAMPAIGNS: CAMPAIGNS,
  COMMUNICATION_CONTENT_LAYOUTS: LAYOUTS,
  COMMUNITIES,
} = COLLECTIONS_NAMES;

/** Takes over how an event words its messages, and how its e-mails look. */
export const templates: Creator = (context) => {
  const { communityId } = context;
  const base = baseOf(context);
  const layouts = new Map<unknown, string>();
  for (const layout of ownedBy(base, LAYOUTS)) {
    const id = getCollection(LAYOUTS).insert(copyOf(layout, { communityId }));
    layouts.set(layout._id, id);
    logObjectCreation(`Copied ${LAYOUTS} from ${layout._id}`, id);
  }
  const copies = ownedBy(base, CAMPAIGNS, { status: CAMPAIGN_STATUS.TEMPLATE }).map((campaign) => {
    const contentLayoutId = layouts.get(campaign["contentLayoutId"]);
    const imageId = textOf(campaign, "notificationImageId");
    const image = copyImage({ communityId, image: imageId ? { _id: imageId } : undefined });
    const copy = copyOf(campaign, { communityId, contentLayoutId, notificationImageId: image?._id });
    // The schema asks for a layout, which somebody may have removed since the template was written.
    const id = getCollection(CAMPAIGNS).insert(copy, { validate: contentLayoutId !== undefined });
    logObjectCreation(`Copied ${CAMPAIGNS} from ${campaign._id}`, id);
    return [campaign._id, id];
  });
  // A message that the event has removed stays away from the copy too.
  const { systemCampaigns } = base;
  if (systemCampaigns)
    getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { systemCampaigns } });
  return { campaignsIdsBySourceId: Object.fromEntries(copies) };
};
