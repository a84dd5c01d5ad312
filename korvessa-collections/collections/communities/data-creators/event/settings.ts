/*
 * Copies groups of settings from the base event's community document to that of the new event. The
 * exported creators differ in the list of fields they name and in the exceptions they add; they
 * all hand these to one function, which reads the stored base, drops what is empty and writes the
 * rest in a single update. The people and profile group also needs a template that belongs to the
 * new event, so it gives its best result after the templates have been copied.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type {
  Creator,
  CreatorContext,
} from "korvessa-collections/collections/communities/data-creators/creator";
import { baseOf } from "korvessa-collections/collections/communities/data-creators/helpers";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import {
  COMMUNITY_API_FIELDS,
  COMMUNITY_BASICS_FIELDS,
  COMMUNITY_COMMUNICATION_FIELDS,
  COMMUNITY_META_FIELDS,
} from "korvessa-schema/models/communities/community";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { omitBy, pick } from "korvessa-vendor/lodash";

/** Sets what the other event has of these fields, as it is stored: secrets stay encrypted. */
function takeOver(
  context: CreatorContext,
  { fields, others = {}, called }: Readonly<{ fields: readonly string[]; others?: Fields; called: string }>,
): void {
  const { _id } = baseOf(context);
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const [stored] = communities.table.find({ selector: { _id } });
  // The exceptions come last and win, and one that is undefined takes its field out of the update.
  // With a stored description and keywords "fair", an exception of description: undefined leaves
  // just the keywords to be set. False is kept, so a setting that is switched off is taken over
  // too.
  const $set = omitBy(
    { ...pick(stored, fields), ...others },
    (value) => value === undefined || value === null,
  );
  if (Object.keys($set).length > 0) communities.update(context.communityId, { $set });
  logObjectCreation(`Copied ${called} settings from the source community`, _id);
}

const settingsGroup =
  (fields: readonly string[], called: string): Creator =>
  (context) =>
    takeOver(context, { fields, called });

export const singleSignOn = settingsGroup(COMMUNITY_API_FIELDS, "single sign on");

/** Mails whose sender is called after the other event would seem to come from there. */
export const communicationSettings: Creator = (context) => {
  const { name, fromName } = baseOf(context);
  takeOver(context, {
    fields: COMMUNITY_COMMUNICATION_FIELDS,
    others: fromName === name ? { fromName: undefined } : {},
    called: "communication",
  });
};

/** A new event that is described already keeps its own words. */
export const metadataSeoSettings: Creator = (context) => {
  // This looks at the new event, not at the base. An empty description counts as none and lets the
  // base's text through.
  const { description } = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(context.communityId) ?? {};
  takeOver(context, {
    fields: COMMUNITY_META_FIELDS,
    others: description ? { description: undefined } : {},
    called: "metadata and SEO",
  });
};

/** The new event's own version of the template by which the other one welcomes who signs up. */
function findSignUpTemplate(context: CreatorContext): string | undefined {
  const { communityId, campaignsIdsBySourceId = {} } = context;
  const { signUpCampaignTemplateId: _id, _id: baseId } = baseOf(context);
  if (!_id) return undefined;
  // Present when the templates were copied before this runs. The set-up below is then skipped,
  // which would otherwise add templates beside the copies.
  const copy = campaignsIdsBySourceId[_id];
  if (copy) return copy;
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  // The template must belong to the base event, because its name is what finds the counterpart in
  // the new one.
  const original = campaigns.findOne({ _id, communityId: baseId });
  if (!original) return undefined;
  communicationSetUp.get()(communityId);
  return campaigns.findOne({ communityId, name: original.name, status: CAMPAIGN_STATUS.TEMPLATE })?._id;
}

/**
 * The dotted name sets the visibility alone and leaves other profile defaults of the new event as
 * they are. If no template is found, undefined keeps the base's template id out of the update.
 */
export const peopleProfileSettings: Creator = (context) =>
  takeOver(context, {
    fields: COMMUNITY_BASICS_FIELDS,
    others: {
      "peopleProfileDefaults.isVisible": baseOf(context).peopleProfileDefaults?.isVisible,
      signUpCampaignTemplateId: findSignUpTemplate(context),
    },
    called: "people & profile",
  });
