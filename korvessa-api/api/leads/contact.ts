import type { Lead } from "korvessa-collections/models/lead";
import { createNotificationCampaign } from "korvessa-collections/collections/leads/campaigns";
import {
  countNewLead,
  createInteractionObject,
  createNotesOrMessages,
  incLeadsTypeCount,
  isPartOfOrganization,
  updateOrganization,
} from "korvessa-collections/collections/leads/helpers";
import { isAdministrator, isMember, isStaffOf, takesPart } from "korvessa-api/utils/access/standing";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import {
  LEAD_INTERACTIONS_TYPES,
  LEAD_TYPES,
  type LeadInteractionType,
} from "korvessa-utilities/constants/leads";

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
  /** When it was, where that is not now. */
  at?: Date | undefined;
}>;

/** The organisation's figures count who has asked for information. Its own staff and administrators are no visitors. */
function countRequest({ communityId, organizationId, personId }: LeadContact): void {
  if (isAdministrator(personId, communityId) || isStaffOf(organizationId, personId, communityId)) return;
  getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS).insert({
    communityId,
    organizationId,
    personEventId: personId,
    type: SystemEventType.REQUEST_INFO,
    eventDate: new Date(),
  });
}

/** In milliseconds. Who looks again within this time is counted, but the lead's history does not tell it anew. */
const ONE_LOOK = 3_600_000;

const isToldAlready = ({ interactions = [] }: Partial<Lead>, kind: LeadInteractionType): boolean =>
  "passive" in LEAD_INTERACTIONS_TYPES[kind] &&
  interactions.some(({ type, createdAt }) => type === kind && Date.now() - Number(createdAt) < ONE_LOOK);

/** Notes one more contact between a person and an organisation, whose lead they are from the first one on. */
export function registerContact(contact: LeadContact): Lead {
  const { communityId, organizationId, personId, type, interactionPersonId, note, message, at } = contact;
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
    const interaction = createInteractionObject({
      type,
      interactionPersonId,
      isAdmin,
      isOrganizationStaff,
      at,
    });
    const written = (text: string) => createNotesOrMessages({ message: text, interactionPersonId, at });
    leads.update(
      _id,
      {
        $set: incLeadsTypeCount(present ?? {}, type),
        $push: {
          ...(!isToldAlready(present ?? {}, type) && { interactions: interaction }),
          ...(note && { notes: written(note) }),
          ...(message && { messages: written(message) }),
        },
      },
      { communityId },
    );
    const lead = leads.findOne(_id);
    if (!lead) throw new Error(`The lead ${_id} was removed while it was written`);
    if (!isServer) return lead;
    if (!present && !isOrganizationStaff) countNewLead(lead);
    else if (present?.type !== lead.type || isOrganizationStaff) updateOrganization(place);
    if (type === LEAD_INTERACTIONS_TYPES.REQUEST.value) {
      countRequest(contact);
      createNotificationCampaign(lead);
    }
    return lead;
  });
}
