/*
 * Reports to the server that a person has opened an organization's page or a meeting's page. The
 * debounced export runs register, which checks page, scope and visibility, then has the
 * organizations looked up and makes one call for each. A meeting that is not there yet is awaited
 * by a computation kept in a module variable, so one wait at most is open, and the next visit that
 * runs ends it.
 */
import { getCollection, withCollections } from "korvessa-platform/collection/registry";
import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import type { Computation } from "korvessa-platform/reactivity/computation";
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

/**
 * Every call starts the second anew, dropped ones too: of calls at 0, 600 and 1200 ms the first
 * alone runs.
 */
const SECOND = 1000;

let waiting: Computation | undefined;

/** Hands over the exhibitors to whom a page belongs. A meeting may arrive only after its page has opened. */
function withOrganizationsOf(
  { params: { organizationId, meetingId } }: Router,
  hand: (organizationIds: readonly string[]) => void,
): void {
  // An organization in the route goes before a meeting, and needs no lookup.
  if (organizationId) return hand([organizationId]);
  if (!meetingId) return;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  waiting = autorun((computation) => {
    const organizationIds = meetings.findOne(meetingId)?.organizationIds;
    // The computation stays alive while the meeting is missing or lists no organizations, and runs
    // again when that changes.
    if (!organizationIds?.length) return;
    // Stopped before handing over, so later changes to the meeting report no second visit. The
    // parameter is used because waiting is not yet assigned during the first run.
    computation.stop();
    nonreactive(() => hand(organizationIds));
  });
}

function register(
  router: Router,
  personId: string | null | undefined,
  page: VisitedPage | null | undefined,
): void {
  // Comes before the checks, so that going to a page that reports nothing also ends the wait.
  waiting?.stop();
  const { systemPageType } = page ?? {};
  if (systemPageType !== TYPES.ORGANIZATION_DETAILS && systemPageType !== TYPES.MEETING_DETAILS) return;
  const communityId = getCookieScopeOrNull()?.communityId;
  if (!communityId || !personId) return;
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
  // Without a profile the visit counts. With one, isVisible must be exactly true; a missing
  // membership counts as hidden.
  if (profile && profile.membership?.isVisible !== true) {
    _console.log("Lead not registered as this user is marked as not visible.");
    return;
  }
  withOrganizationsOf(router, (organizationIds) => {
    for (const organizationId of organizationIds) {
      const visit = { organizationId, personId, type: LEAD_INTERACTIONS_TYPES.VISIT.value };
      // A failure is logged for its organization and leaves the other calls alone.
      call("leads#registerLeadInteraction", visit, (error) => {
        if (error)
          _console.error(
            `Error registering page view for ${TYPES.ORGANIZATION_DETAILS} personId=${personId} organizationId=${organizationId}`,
            error,
          );
      });
    }
  });
}

/** Tells exhibitors who has looked at their pages. Of visits in quick succession the first one counts. */
export const tryToRegisterOrganizationPassiveLead = debounce(
  (...visit: Parameters<typeof register>) => nonreactive(() => withCollections(() => register(...visit))),
  SECOND,
  { leading: true, trailing: false },
);
