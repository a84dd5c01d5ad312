import { getCollection, withCollections } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import type { RouteParams } from "korvessa-ui/router/routes";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { call } from "korvessa-utilities/lib/ddp/call";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { debounce } from "korvessa-vendor/lodash";

type Router = Readonly<{ params: RouteParams }>;
type VisitedPage = Readonly<{ systemPageType?: SystemPageType | null | undefined }>;

const SECOND = 1000;

/** The exhibitors to whom a page belongs. A meeting that is not here yet belongs to nobody. */
function organizationsOf({ params: { organizationId, meetingId } }: Router): readonly string[] {
  if (organizationId) return [organizationId];
  const meeting = meetingId && getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
  return (meeting && meeting.organizationIds) || [];
}

function register(
  router: Router,
  personId: string | null | undefined,
  page: VisitedPage | null | undefined,
): void {
  const { systemPageType } = page ?? {};
  if (systemPageType !== TYPES.ORGANIZATION_DETAILS && systemPageType !== TYPES.MEETING_DETAILS) return;
  const communityId = getCookieScopeOrNull()?.communityId;
  if (!communityId || !personId) return;
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
  if (profile && profile.membership?.isVisible !== true) {
    _console.log("Lead not registered as this user is marked as not visible.");
    return;
  }
  for (const organizationId of organizationsOf(router)) {
    const visit = { organizationId, personId, type: LEAD_INTERACTIONS_TYPES.VISIT.value };
    call("leads#registerLeadInteraction", visit, (error) => {
      if (error)
        _console.error(
          `Error registering page view for ${TYPES.ORGANIZATION_DETAILS} personId=${personId} organizationId=${organizationId}`,
          error,
        );
    });
  }
}

/** Tells exhibitors who has looked at their pages. Of visits in quick succession the first one counts. */
export const tryToRegisterOrganizationPassiveLead = debounce(
  (...visit: Parameters<typeof register>) => nonreactive(() => withCollections(() => register(...visit))),
  SECOND,
  { leading: true, trailing: false },
);
