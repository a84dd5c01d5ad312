import { type CheckedIn, registerCheckIn } from "korvessa-api/api/check-in/methods/register-check-in";
import {
  registerLeadInteraction,
  type ScannedLead,
  whyNoLeads,
} from "korvessa-api/api/leads/methods/register-lead-interaction";
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { findAdministrators } from "korvessa-collections/collections/people/administrators";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import { RateLimit } from "korvessa-platform/rate-limit";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { flag, id, text } from "korvessa-schema/types/optional";
import {
  getEntityDataByQrCode,
  isScannerNotAllowedForEventStaffCheckIn,
  type ScannedData,
} from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import { getSystemPageRoute } from "korvessa-utilities/constants/system-pages";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

const { COMMUNITIES, LEADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const { SCANNED } = LEAD_INTERACTIONS_TYPES;

const NAME = "scanner#scan";

const argumentSchema = schema({
  /** What the code says. */
  decoded: text,
  /** For which organisation the caller collects leads. */
  staffOrganizationId: id,
  note: text,
  message: text,
  /** At whose door the caller checks people in. */
  meetingIdToCheckIn: id,
  communityIdToCheckIn: id,
  /** Also when the meeting is full, or the person has no seat. */
  isForceCheckIn: flag,
  /** In milliseconds. A device without a connection sends what it has scanned so much later. */
  madeAgo: { type: Number, min: 0, optional: true },
}).extend(scopedSchema);

type Scan = DocumentOf<typeof argumentSchema>;

export type Scanned =
  | Readonly<{ isSurvey: true; pathToRedirect: string }>
  | (CheckedIn & Readonly<{ decoded: string }>)
  | ScannedLead;

/** The meeting at which somebody checks in: that of the scanner, else the one whose own code they have read. */
function meetingOf(
  { decoded, meetingIdToCheckIn, communityIdToCheckIn }: Scan,
  { person, organization }: ScannedData,
  communityId: string,
): string | undefined {
  const isOfPlace = !person && !organization && !communityIdToCheckIn && decoded !== communityId;
  return meetingIdToCheckIn ?? (isOfPlace ? decoded : undefined);
}

/** In milliseconds. An event lasts some days: no scan is older, whatever a device says. */
const LATEST = 7 * 24 * 60 * 60_000;

const NOT_FOUND = "Scanned data was not found in this event";

const HOUR = 60 * 60_000;

/**
 * Now and then somebody wears the badge of another event. Who meets more of them guesses whom a code could stand for: a
 * booth learns the addresses of its leads.
 */
const unknownCodes = new RateLimit("scan of an unknown code", 30);

/**
 * Whoever counts on from badge to badge learns the address of each. A busy booth has fewer new leads than these. More can
 * come at once from a device that was without a connection: it sends again later what was refused.
 */
const newLeads = new RateLimit("new lead of a booth", 300);

/* So many in a few hours are worth a look, once a day for each booth. */
const manyLeads = new RateLimit("new lead of a booth among many", 100, 4 * HOUR);
const notices = new RateLimit("notice of a booth with many leads", 1, 24 * HOUR);

type NewLead = Readonly<{
  communityId: string;
  organizationId: string;
  personId: string;
  callerPersonId: string;
}>;

/** Counts a badge that the booth has not scanned yet. */
function countNewLead({ communityId, organizationId, personId, callerPersonId }: NewLead): void {
  const scanned = { communityId, organizationId, personId, "interactions.type": SCANNED.value };
  if (getCollection(LEADS).findOne(scanned)) return;
  const booth = `${communityId} ${organizationId}`;
  if (!newLeads.take(booth))
    throw new MethodError(
      TRY_LATER,
      "Your booth has scanned very many badges in a short time. Please go on in a quarter of an hour.",
    );
  if (manyLeads.take(booth) && !manyLeads.allows(booth) && notices.take(booth))
    tellOrganisers(communityId, callerPersonId);
}

function tellOrganisers(communityId: string, personId: string): void {
  const customUrl = getSystemPageRoute(communityId, "ATTENDEE_DETAILS", { personId }) ?? undefined;
  createSystemCampaign({
    communityId,
    systemCampaignName: SYSTEM_CAMPAIGNS.SEND_ADMIN_MANY_LEADS,
    audienceList: findAdministrators(communityId),
    notificationData: { type: TYPES.ENCODED_ROUTE, route: { type: ROUTE_TYPES.CUSTOM_URL, customUrl } },
  });
}

const isAtDoor = ({ meetingIdToCheckIn, communityIdToCheckIn }: Scan): boolean =>
  Boolean(meetingIdToCheckIn || communityIdToCheckIn);

/**
 * Why the caller reads nobody's badge, at a door or for a booth; nothing when they do. It is the same for badges of this
 * event and for others: who has no right to read them does not learn who takes part.
 */
function whyNoBadges(scan: Scan, communityId: string, personId: string): string | undefined {
  const { staffOrganizationId: organizationId } = scan;
  if (organizationId && !isAtDoor(scan)) return whyNoLeads({ communityId, organizationId }, personId);
  const community = getCollection(COMMUNITIES).findOne(communityId);
  const profile = getCollection(PEOPLE_PROFILES).findOne({ communityId, personId, removedAt: null });
  if (!isScannerNotAllowedForEventStaffCheckIn(community, profile)) return undefined;
  return isAtDoor(scan) ? "Only event staff can check other people in" : NOT_FOUND;
}

/** What a code stands for, as far as the caller may know. */
function readCode(scan: Scan, decoded: string, communityId: string, callerPersonId: string): ScannedData {
  const refusal = whyNoBadges(scan, communityId, callerPersonId);
  const isForBooth = Boolean(scan.staffOrganizationId) && !isAtDoor(scan);
  if (isForBooth && !unknownCodes.allows(callerPersonId))
    throw new MethodError(
      TRY_LATER,
      "Too many of these codes were unknown. Please go on in a quarter of an hour.",
    );
  const scannedData = getEntityDataByQrCode(decoded, getCollection(COMMUNITIES).findOne(communityId));
  const { isSuccess, person } = scannedData;
  const isForEverybody = isSuccess && (!person || person._id === callerPersonId);
  if (refusal && !isForEverybody) throw new MethodError(refusal);
  if (isSuccess) return scannedData;
  if (isForBooth) unknownCodes.take(callerPersonId);
  throw new MethodError(NOT_FOUND);
}

/** Does what a scanned code stands for: leads to a survey, checks somebody in, or makes them an organisation's lead. */
export const scanMethod = new ValidatedMethod<Scan, Scanned | null>({
  name: NAME,
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run(scan) {
    const { userId, personId: callerPersonId, communityId, isSimulation } = this;
    if (!userId || !callerPersonId || !communityId) return null;
    // A phone without a connection answers by itself.
    if (isSimulation && isOnline({ callerName: NAME })) return null;
    const { decoded, staffOrganizationId, note, message, isForceCheckIn } = scan;
    if (!decoded) throw new MethodError("decoded needs to be informed");
    const scannedData = isSimulation
      ? getEntityDataByQrCode(decoded, collectionHere(COMMUNITIES).findOne(communityId))
      : readCode(scan, decoded, communityId, callerPersonId);
    // A phone has not all badges: the server will know this one when there is a connection.
    if (!scannedData.isSuccess) return null;
    const { person, organization, surveyInstance } = scannedData;
    if (surveyInstance) return { isSurvey: true, pathToRedirect: String(surveyInstance.getPath()) };

    const personId = person?._id ?? callerPersonId;
    const at = new Date(Date.now() - Math.min(scan.madeAgo ?? 0, LATEST));
    // Exhibitors too check in by the code of the event or of a meeting: a place is nobody's lead.
    const isOfLead = organization || (person && staffOrganizationId);
    if (scan.meetingIdToCheckIn || scan.communityIdToCheckIn || !isOfLead) {
      const meetingId = meetingOf(scan, scannedData, communityId);
      // Whoever was let in while there was no connection has gone in: nobody can be asked about them any more.
      const isAfterwards = typeof scan.madeAgo === "number";
      const scanned = { personId, meetingId, at, isForceCheckIn: isForceCheckIn || isAfterwards };
      return { ...registerCheckIn({ userId, communityId, ...scanned }), decoded };
    }
    if (person && staffOrganizationId && !isSimulation)
      countNewLead({ communityId, organizationId: staffOrganizationId, personId, callerPersonId });
    return registerLeadInteraction({
      scannedData,
      personId,
      callerPersonId,
      communityId,
      organizationId: staffOrganizationId,
      note,
      message,
      at,
    });
  },
});
