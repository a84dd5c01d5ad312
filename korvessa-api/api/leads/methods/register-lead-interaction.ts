import { registerContact } from "korvessa-api/api/leads/contact";
import { isHidden } from "korvessa-api/api/leads/interest";
import { isStaffOf } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers, forOrganizationStaff, type Rule } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { text } from "korvessa-schema/types/optional";
import {
  isLeadRetrievalNotAvaiableForOrganization,
  isRequestInformationNotAvailable,
  type ScannedData,
} from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { LEAD_INTERACTIONS_TYPES, type LeadInteractionType } from "korvessa-utilities/constants/leads";
import { omit } from "korvessa-vendor/lodash";

const { COMMUNITIES, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const { EDIT, REQUEST } = LEAD_INTERACTIONS_TYPES;

/**
 * What comes from nowhere else. A scan is noted by the scanner, a call when it is made, an assignment by its own
 * method: they open the lead's address to the booth, so nobody may claim them.
 */
const TOLD_BY_CLIENTS = ["REQUEST", "VISIT", "CLICK", "VIDEO_VIEW", "DOCUMENT_VIEW", "EDIT"] as const;

const allowed: Rule = (call, given) =>
  given["type"] === EDIT.value
    ? forOrganizationStaff(call, given)
    : forMembers(call, given) && given["personId"] === call.personId;

const argumentSchema = schema({
  organizationId: Id,
  /** The lead. */
  personId: Id,
  type: { type: String, allowedValues: TOLD_BY_CLIENTS },
  note: text,
  message: text,
}).extend(scopedSchema);

const isPassive = (type: LeadInteractionType): boolean => "passive" in LEAD_INTERACTIONS_TYPES[type];

/** Staff writes about those who are leads already; members leave their card where the organisation takes it. */
function check(
  type: string,
  place: Readonly<{ communityId: string; organizationId: string }>,
  personId: string,
) {
  if (type === EDIT.value && !getCollection(COLLECTIONS_NAMES.LEADS).findOne({ ...place, personId }))
    throw new MethodError(NOT_FOUND_ERROR, "This person is no lead of the organization.");
  if (type !== REQUEST.value) return;
  const { communityId } = place;
  const parties = {
    community: getCollection(COMMUNITIES).findOne(communityId),
    organizationProfile: getCollection(ORGANIZATIONS_PROFILES).findOne(place),
    peopleProfile: getCollection(PEOPLE_PROFILES).findOne({ personId, communityId }),
  };
  if (isRequestInformationNotAvailable(parties))
    throw new MethodError(NOT_ALLOWED_ERROR, "This organization takes no requests in this event.");
}

/** Notes what a lead has done with an organisation, or its staff with them. Answers the lead's id. */
export const registerLeadInteractionMethod = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  string | undefined
>({
  name: "leads#registerLeadInteraction",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: allowed,
  mixins: [scoped],
  run({ organizationId, personId, type, note, message }) {
    if (this.isSimulation) return undefined;
    const { communityId, personId: interactionPersonId } = participant(this);
    if (isPassive(type) && isHidden(personId, communityId)) return undefined;
    check(type, { communityId, organizationId }, personId);
    const said = type === EDIT.value ? { interactionPersonId, note } : { message };
    return registerContact({ communityId, organizationId, personId, type, ...said })._id;
  },
});

type Scan = Readonly<{
  scannedData: ScannedData;
  /** Whom the code stands for; when it is an organisation's, who has scanned it. */
  personId: string;
  communityId: string;
  callerPersonId: string;
  /** For which organisation somebody scans. */
  organizationId?: string | undefined;
  note?: string | undefined;
  message?: string | undefined;
  /** When the code was read. */
  at?: Date | undefined;
}>;

export type ScannedLead = Readonly<{ isLead: true; _id: string; organizationId: string; personId: string }>;

type Booth = Readonly<{ communityId: string; organizationId: string }>;

const NO_LEADS = "This organization does not collect leads in this event";

const collectsLeads = (booth: Booth): boolean =>
  !isLeadRetrievalNotAvaiableForOrganization(
    getCollection(COMMUNITIES).findOne(booth.communityId),
    getCollection(ORGANIZATIONS_PROFILES).findOne(booth),
  );

/** Why somebody cannot scan badges for a booth; nothing when they can. */
export function whyNoLeads(booth: Booth, callerPersonId: string): string | undefined {
  if (!collectsLeads(booth)) return NO_LEADS;
  const isStaff = isStaffOf(booth.organizationId, callerPersonId, booth.communityId);
  return isStaff ? undefined : "Only the staff of an organization can scan badges for it";
}

/**
 * Staff scans the badge of a lead, or somebody the code of an organisation, and is its lead then. What staff has
 * written about them only staff gets.
 */
export function registerLeadInteraction(scan: Scan): ScannedLead {
  const { scannedData, communityId, callerPersonId, note, message, at } = scan;
  const scannedOrganizationId = scannedData.organization?._id;
  const organizationId = scannedOrganizationId ?? scan.organizationId ?? "";
  const place = { communityId, organizationId };
  const { SCANNED, SELF_SCANNED } = LEAD_INTERACTIONS_TYPES;
  if (scannedOrganizationId) {
    if (!collectsLeads(place)) throw new MethodError(NO_LEADS);
    const lead = { ...place, personId: callerPersonId, message, at };
    const { _id } = registerContact({ ...lead, type: SELF_SCANNED.value });
    return { isLead: true, _id, organizationId, personId: callerPersonId };
  }
  const obstacle = whyNoLeads(place, callerPersonId);
  if (obstacle) throw new MethodError(obstacle);
  const { personId } = scan;
  const interaction = { type: SCANNED.value, interactionPersonId: callerPersonId, note, at };
  const lead = registerContact({ ...place, personId, ...interaction });
  return { ...omit(lead, ["collectionName"]), isLead: true };
}
