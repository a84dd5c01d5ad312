/*
 * Keeps the booths of a trade show in step with its exhibitors, as the handler of a background
 * job. makeBooths first removes booths of organisations that no longer take part, then adds the
 * missing ones one at a time, with hostsOf and boothOf supplying their content. Between booths it
 * lets other work run, so it looks at the trade show again before each insert.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { MEETINGS_ZEMLO_CAPACITIES_ALL, MEETINGS_ZEMLO_MODE } from "korvessa-utilities/constants/meetings";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const tradeShow = schema({ meetingId: Id });

/** The organisations that take part in a community's trade shows. */
export function findExhibitors(communityId: string): OrganizationProfile[] {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  // Without the community's setting this is a falsy value, and spreading it adds no condition: all
  // profiles that are not removed take part. With it, only those with enabledForTradeShow do.
  const isChosen = community?.enableTradeShowByOrganization && { enabledForTradeShow: true };
  return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES)
    .find({ communityId, removedAt: null, ...isChosen })
    .fetch();
}

/** Those who stand at an organisation's booth are its hosts. */
function hostsOf({ organizationId, communityId }: OrganizationProfile): PeopleRoles {
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  const rolesIds = roles.findRolesIdsByKey([communityId], ROLES_KEYS.TRADE_SHOW_HOST);
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).find({
    organizationId,
    communityId,
  });
  // Memberships without a person are skipped, and a person with several appears once, as the ids
  // are the keys.
  return Object.fromEntries(
    staff.fetch().flatMap(({ personId }) => (personId ? [[personId, { rolesIds }]] : [])),
  );
}

/**
 * Start and duration are copied when the booth is made. makeBooths leaves an existing booth as it
 * is, so a later change to the trade show does not reach it through this job.
 */
const boothOf = (
  { _id: parentId, communityId, startsAt, duration }: Meeting,
  exhibitor: OrganizationProfile,
) => ({
  communityId,
  parentId,
  isChildTradeShow: true,
  organizationIds: [exhibitor.organizationId],
  name: exhibitor.name,
  startsAt,
  duration,
  enabledForZEMLO: true,
  meetingZEMLOMode: MEETINGS_ZEMLO_MODE.GROUP_MEETING,
  capacity: MEETINGS_ZEMLO_CAPACITIES_ALL.THREE_HUNDRED,
  _peopleRoles: hostsOf(exhibitor),
});

/** Each exhibitor of a trade show has one booth. Those that are there stay, so the job may run again. */
async function makeBooths(job: Job): Promise<void> {
  const { meetingId } = tradeShow.parse(job.data);
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  // Queries anew at each call, so a trade show that was cancelled, removed or turned into another
  // kind of meeting is noticed midway.
  const findOpen = () =>
    meetings.findOne({ _id: meetingId, isTradeShow: true, canceledAt: null, removedAt: null });
  const communityId = findOpen()?.communityId;
  if (!communityId) return;
  const exhibitors = findExhibitors(communityId);
  const booths = { communityId, parentId: meetingId, isChildTradeShow: true };
  const organizationIds = exhibitors.map(({ organizationId }) => organizationId);
  // With no exhibitors the list is empty, $nin matches everything, and all booths of this trade
  // show go.
  meetings.remove({ ...booths, organizationIds: { $nin: organizationIds } });
  for (const [index, exhibitor] of exhibitors.entries()) {
    // Gives the event loop a turn, so a long list of exhibitors does not block the process.
    await new Promise((resolve) => setImmediate(resolve));
    // An aborted job stops here between two booths. Those already made stay, and the next run
    // passes over them.
    job.signal.throwIfAborted();
    job.progress(index, exhibitors.length);
    const { organizationId } = exhibitor;
    // The look for an existing booth and the insert belong in one atomic step, so that no other
    // write comes between them and an organisation gets no second booth.
    const isOver = atomic(() => {
      // It may have been called off since.
      const meeting = findOpen();
      if (meeting && !meetings.findOne({ ...booths, organizationIds: organizationId }))
        meetings.insert(boothOf(meeting, exhibitor));
      return !meeting;
    });
    if (isOver) return;
  }
}

if (isServer) handleJobs(JOB_TYPES.MEETINGS_ZEMLO_CREATE_TRADE_SHOWS, makeBooths);
