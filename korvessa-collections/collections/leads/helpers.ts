import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Interaction } from "korvessa-collections/models/lead";
import type OrganizationMembership from "korvessa-collections/models/organizations/membership";
import type { Lead } from "korvessa-schema/models/leads/lead";
import { _console } from "korvessa-utilities/common/console";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  LEAD_INTERACTIONS_TYPES,
  LEAD_TYPES,
  type LeadInteraction,
  type LeadInteractionType,
  type LeadType,
} from "korvessa-utilities/constants/leads";
import { get } from "korvessa-vendor/lodash";

const kinds = new Map<string, LeadInteraction>(Object.entries(LEAD_INTERACTIONS_TYPES));

/** Whoever has done one of these has sought contact, whatever they do later. */
const SOUGHT_CONTACT = ["scannedCount", "selfScannedCount", "talkNowCount", "requestsCount"];

/**
 * Finds the leads who have given the booth their details: by a scan, a request or a call. To all others, also those
 * that staff has written about or taken over, the booth knows no address, and no name when they hide.
 */
export const SOUGHT_CONTACT_SELECTOR: Selector = {
  $or: SOUGHT_CONTACT.map((field) => ({ [field]: { $gt: 0 } })),
};

export const hasSoughtContact = (lead: object): boolean =>
  SOUGHT_CONTACT.some((field) => Number(get(lead, field, 0)) > 0);

/**
 * The fields of a lead that change with an interaction: how many there are of its kind, and what the lead is now. Whoever
 * was an active one, be it by a meeting with the staff, does not stop being one by looking again.
 */
export function incLeadsTypeCount(
  lead: Readonly<Partial<Lead>>,
  kind: string,
): Readonly<Record<string, number> & { type: LeadType }> | Readonly<{}> {
  const interaction = kinds.get(kind);
  if (!interaction) _console.warn("Interaction Type Not Found", kind);
  if (!interaction?.countField) return {};
  const wasActive = lead.type === LEAD_TYPES.ACTIVE.value || hasSoughtContact(lead);
  return {
    [interaction.countField]: Number(get(lead, interaction.countField, 0)) + 1,
    type: (wasActive || !interaction.passive ? LEAD_TYPES.ACTIVE : LEAD_TYPES.PASSIVE).value,
  };
}

export function createInteractionObject({
  type,
  interactionPersonId: personId,
  isAdmin,
  isOrganizationStaff,
  at = new Date(),
}: Readonly<{
  type: LeadInteractionType;
  interactionPersonId?: string | undefined;
  isAdmin?: boolean | undefined;
  isOrganizationStaff?: boolean | undefined;
  at?: Date | undefined;
}>): Interaction {
  return { type, personId, isAdmin, isOrganizationStaff, createdAt: at, updatedAt: at };
}

export function createNotesOrMessages({
  message,
  interactionPersonId: personId,
  fallBackAuthorName,
  at = new Date(),
}: Readonly<{
  message: string;
  interactionPersonId?: string | undefined;
  fallBackAuthorName?: string | undefined;
  at?: Date | undefined;
}>): Lead["notes"][number] {
  return { message, personId, fallBackAuthorName, createdAt: at, updatedAt: at };
}

/** The person's place at the organisation's booth, when they have one. */
export function isPartOfOrganization(
  personId: string | null | undefined,
  organizationId: string,
  communityId: string,
): OrganizationMembership | undefined {
  if (!personId) return undefined;
  const memberships = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
  return memberships.findOne({ personId, organizationId, communityId });
}

/** Counts one more lead. A booth may have thousands, and more come every second: they are not all read again for each. */
export function countNewLead({ organizationId, communityId, type }: Readonly<Lead>): void {
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
  const count = type === LEAD_TYPES.ACTIVE.value ? "activesCount" : "passivesCount";
  const options = { noHooks: true, communityId };
  profiles.update({ organizationId, communityId }, { $inc: { [count]: 1 } }, options, buildNoopThrow());
}

/** Counts the organisation's leads anew. */
export function updateOrganization(
  organization: Readonly<{ organizationId: string; communityId: string }>,
): void {
  const { organizationId, communityId } = organization;
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
  profiles.findOne({ organizationId, communityId })?.updateCounts();
}
