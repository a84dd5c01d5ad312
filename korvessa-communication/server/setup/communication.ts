import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import { contentLayoutForCampaigns } from "korvessa-communication/server/setup/content-layouts";
import { buildSystemTemplates } from "korvessa-communication/server/setup/system-templates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import { valuesOf } from "korvessa-utilities/constants/table";

/** Gives a community the layouts and system templates that it lacks; what it has stays as it is. */
export function setUpCommunication(communityId: string): void {
  const layouts = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  atomic(() => {
    for (const name of valuesOf(CONTENT_LAYOUT_NAMES))
      if (!layouts.findOne({ communityId, name }))
        layouts.insert({ communityId, name, ...contentLayoutForCampaigns(communityId) });
    const own = { communityId, isSystem: true, status: CAMPAIGN_STATUS.TEMPLATE };
    const present: readonly string[] = campaigns.find(own, { fields: { name: 1 } }).map(({ name }) => name);
    for (const template of buildSystemTemplates(communityId, layouts.find({ communityId }).fetch()))
      if (!present.includes(template.name)) campaigns.insert(template);
  });
}

communicationSetUp.provide(setUpCommunication);
