import type { Lead } from "korvessa-collections/models/lead";
import { createNotificationCampaign } from "korvessa-collections/collections/leads/campaigns";
import {
  createInteractionObject,
  createNotesOrMessages,
  incLeadsTypeCount,
  isPartOfOrganization,
  updateOrganization,
} from "korvessa-collections/collections/leads/helpers";
import { isAdministrator, isMember, takesPart } from "korvessa-api/utils/access/standing";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { LEAD_TYPES, type LeadInteractionType } from "korvessa-utilities/constants/leads";

export type LeadContact = Readonly<{
  communityId: string;
  organizationId: string;
  /** The lead. */
  personId: string;
  type: LeadInteractionType;
  /** Who acted, where that was not the lead. */
  interactionPersonId?: string | undefined;
  /** What the organisation's staff writes about the lead. */
  note?: string | undefined;
  /** What the lead writes to the organisation. */
  message?: string | undefined;
}>;

/** Notes one more contact between a person and an organisation, whose lead he is from the first one on. */
export function registerContact(contact: LeadContact): Lead {
  const { communityId, organizationId, personId, type, interactionPersonId, note, message } = contact;
  if (!isMember(personId, communityId) || !takesPart(organizationId, communityId))
    throw new MethodError(NOT_FOUND_ERROR, "They do not both take part in this event.");
  const leads = collectionHere(COLLECTIONS_NAMES.LEADS);
  const place = { organizationId, communityId };
  return atomic(() => {
    const isOrganizationStaff = isPartOfOrganization(personId, organizationId, communityId) !== undefined;
    const present = leads.findOne({ ...place, personId });
    const _id =
      present?._id ??
      leads.insert({
        ...place,
        personId,
        type: LEAD_TYPES.ACTIVE.value,
        ...(isOrganizationStaff && { isOrganizationStaff }),
      });
    const isAdmin = isAdministrator(personId, communityId);
    const written = (text: string) => createNotesOrMessages({ message: text, interactionPersonId });
    leads.update(
      _id,
      {
        $set: incLeadsTypeCount(present ?? {}, type),
        $push: {
          interactions: createInteractionObject({ type, interactionPersonId, isAdmin, isOrganizationStaff }),
          ...(note && { notes: written(note) }),
          ...(message && { messages: written(message) }),
        },
      },
      { communityId },
    );
    const lead = leads.findOne(_id);
    if (!lead) throw new Error(`The lead ${_id} was removed while it was written`);
    if (isServer) {
      updateOrganization(place);
      createNotificationCampaign(lead);
    }
    return lead;
  });
}
