import {
  createInteractionObject,
  incLeadsTypeCount,
  updateOrganization,
} from "korvessa-collections/collections/leads/helpers";
import type { Lead } from "korvessa-collections/models/lead";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_INTERACTIONS_TYPES, LEAD_TYPES } from "korvessa-utilities/constants/leads";

/** Notes who of the organisation's staff looks after a lead from now on. */
export function assignLead(lead: Lead, staffAssignedTo: string): void {
  const type = LEAD_INTERACTIONS_TYPES.ASSIGN_LEAD_TO.value;
  getCollection(COLLECTIONS_NAMES.LEADS).update(
    lead._id,
    {
      $set: { ...incLeadsTypeCount(lead, type), staffAssignedTo },
      $push: { interactions: createInteractionObject({ type, interactionPersonId: staffAssignedTo }) },
    },
    { communityId: lead.communityId },
  );
  // Who had only looked is an active one now.
  if (lead.type !== LEAD_TYPES.ACTIVE.value) updateOrganization(lead);
}
