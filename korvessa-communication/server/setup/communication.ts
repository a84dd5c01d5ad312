/*
 * Brings a community's layouts and message templates up to date with what the system now sends.
 * The community's `systemCampaigns` lists the names it has been given so far, and only names
 * missing both there and among its templates are added. The function is handed to
 * `communicationSetUp` on import, so other code can reach it through that.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import { contentLayoutForCampaigns } from "korvessa-communication/server/setup/content-layouts";
import { buildSystemTemplates, TEMPLATES_NAMES } from "korvessa-communication/server/setup/system-templates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * Gives a community a template for each of the system's messages that it has not had yet, and the layouts around them.
 * What it has stays as it is, and what it has removed stays away.
 */
export function setUpCommunication(communityId: string): void {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const layouts = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  atomic(() => {
    const { systemCampaigns: had = [] } = communities.findOne(communityId) ?? {};
    // The usual case once a community is up to date: nothing is written, and layouts are not
    // looked at either.
    if (TEMPLATES_NAMES.every((name) => had.includes(name))) return;
    for (const name of valuesOf(CONTENT_LAYOUT_NAMES))
      if (!layouts.findOne({ communityId, name }))
        layouts.insert({ communityId, name, ...contentLayoutForCampaigns(communityId) });
    const own = { communityId, isSystem: true, status: CAMPAIGN_STATUS.TEMPLATE };
    // Names in `had` keep removed templates away; names found in the collection prevent doubles
    // where the record lacks them. The layouts must be in place by now, as building the templates
    // throws without the standard one.
    const known = new Set([...had, ...campaigns.find(own, { fields: { name: 1 } }).map(({ name }) => name)]);
    for (const template of buildSystemTemplates(communityId, layouts.find({ communityId }).fetch()))
      if (!known.has(template.name)) campaigns.insert(template);
    communities.table.update({ _id: communityId }, { $set: { systemCampaigns: TEMPLATES_NAMES } });
  });
}

communicationSetUp.provide(setUpCommunication);
