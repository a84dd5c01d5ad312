import { registerContact } from "korvessa-api/api/leads/contact";
import { presentersOf } from "korvessa-api/api/metrics/methods/collect-link-click";
import { isAdministrator, isMember, isStaffOf, takesPart } from "korvessa-api/utils/access/standing";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { LeadInteractionType } from "korvessa-utilities/constants/leads";

type Place = Readonly<{
  communityId: string | undefined;
  /** On whose page it happened. */
  organizationId?: string | undefined;
  /** On the page of which session: then it concerns those who present it. */
  meetingId?: string | undefined;
}>;

/** Who hides looks at booths unseen. */
export const isHidden = (personId: string, communityId: string): boolean =>
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId })?.membership
    ?.isVisible === false;

/** Tells exhibitors what a visitor has opened at their booth. As in their figures, administrators are
 * no visitors, nor is the staff of any booth that presents the same session. */
export function noteInterest(
  type: Extract<LeadInteractionType, "CLICK" | "DOCUMENT_VIEW" | "VIDEO_VIEW">,
  personId: string | undefined,
  { communityId, organizationId, meetingId }: Place,
): void {
  if (!personId || !communityId || !isMember(personId, communityId)) return;
  if (isAdministrator(personId, communityId) || isHidden(personId, communityId)) return;
  const booths = organizationId ? [organizationId] : presentersOf(meetingId, communityId);
  if (booths.some((id) => isStaffOf(id, personId, communityId))) return;
  for (const id of booths)
    if (takesPart(id, communityId)) registerContact({ communityId, organizationId: id, personId, type });
}
