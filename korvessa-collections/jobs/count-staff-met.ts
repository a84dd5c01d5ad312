import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { countStaffAfterwards } from "korvessa-collections/collections/meetings/memberships/staff-counter";
import type { Lead } from "korvessa-collections/models/lead";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { LEAD_INTERACTIONS_TYPES, LEAD_TYPES } from "korvessa-utilities/constants/leads";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";
import { get, groupBy } from "korvessa-vendor/lodash";

const { ATTENDEE, REQUESTOR, SPEAKER, TRADE_SHOW_HOST } = ROLES_KEYS;
const CAME = [ATTENDEE, REQUESTOR, SPEAKER, TRADE_SHOW_HOST];

type Encounter = Readonly<{
  communityId: string;
  organizationId: string;
  personId: string;
  staffPeopleIds: readonly string[];
}>;

/** Who has met the staff of which exhibitor in a private meeting, now that it is over. */
function encountersIn(meeting: Meeting): Encounter[] {
  const { communityId, isPrivate, canceledAt, removedAt } = meeting;
  if (!isPrivate || canceledAt || removedAt || !meeting.hasEnded(0)) return [];
  const present = meeting.getMemberships({ withRoleKeys: CAME }).flatMap(({ personId }) => personId ?? []);
  const staff = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ communityId, personId: { $in: present }, staffOrganizationId: { $ne: null } })
    .fetch();
  return Object.entries(groupBy(staff, "staffOrganizationId")).flatMap(([organizationId, profiles]) => {
    const staffPeopleIds = profiles.map(({ personId }) => personId).sort();
    return present
      .filter((personId) => !staffPeopleIds.includes(personId))
      .map((personId) => ({ communityId, organizationId, personId, staffPeopleIds }));
  });
}

const isOf =
  ({ organizationId, personId }: Lead) =>
  (encounter: Encounter): boolean =>
    encounter.organizationId === organizationId && encounter.personId === personId;

/** The kinds of contact that somebody has had with the exhibitor. */
const contactsOf = (lead: Lead) =>
  valuesOf(LEAD_INTERACTIONS_TYPES).filter(
    (kind) =>
      ("countField" in kind && Boolean(get(lead, kind.countField))) ||
      lead.interactions.some(({ type }) => type === kind.value),
  );

/** Whether there is nothing between the two but visits and the like, if that. */
function isOnlyLooking(lead: Lead): boolean {
  const { notes, messages, staffMet = [], staffAssignedTo } = lead;
  const hasEntries = [notes, messages, staffMet].some(({ length }) => length > 0);
  return !hasEntries && !staffAssignedTo && contactsOf(lead).every((kind) => "passive" in kind);
}

/**
 * Brings the leads in line with a private meeting: whoever has met an exhibitor's staff there is its lead and knows
 * whom they met. Whatever the meeting has become since, the job may run again at any time.
 */
function countStaffMet(job: Job): void {
  const { meetingId } = schema({ meetingId: Id }).parse(job.data);
  const leads = getCollection(COLLECTIONS_NAMES.LEADS);
  atomic(
    () => {
      const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
      const encounters = meeting ? encountersIn(meeting) : [];
      const known = leads.find({ "staffMet.meetingId": meetingId }).fetch();
      const changed = [
        ...known.filter((lead) => !encounters.some(isOf(lead))).flatMap((lead) => forget(lead, meetingId)),
        ...encounters.flatMap((encounter) => note(encounter, meetingId)),
      ];
      for (const { organizationId, communityId } of changed)
        getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES)
          .findOne({ organizationId, communityId })
          ?.updateCounts();
      // A meeting that was put off is looked at again when it is over.
      if (meeting?._endsAt && meeting._endsAt > new Date()) countStaffAfterwards(meeting);
    },
    { mayRepeat: true },
  );
}

type Place = Readonly<{ organizationId: string; communityId: string }>;

/** Answers whose leads are others now. */
function forget({ _id, communityId }: Lead, meetingId: string): Place[] {
  const leads = getCollection(COLLECTIONS_NAMES.LEADS);
  leads.update(_id, { $pull: { staffMet: { meetingId } } }, { communityId });
  const lead = leads.findOne(_id);
  if (!lead || !isOnlyLooking(lead)) return [];
  if (contactsOf(lead).length === 0) leads.remove({ _id, communityId });
  else leads.update(_id, { $set: { type: LEAD_TYPES.PASSIVE.value } }, { communityId });
  return [lead];
}

/** The same. A visitor whom the staff has met is as much a lead as whoever comes by the meeting alone. */
function note({ staffPeopleIds, ...parties }: Encounter, meetingId: string): Place[] {
  const leads = getCollection(COLLECTIONS_NAMES.LEADS);
  const now = new Date();
  const type = LEAD_TYPES.ACTIVE.value;
  const met = { meetingId, staffPeopleIds, createdAt: now, updatedAt: now };
  const lead = leads.findOne(parties);
  if (!lead) {
    leads.insert({ ...parties, type, staffMet: [met] });
    return [parties];
  }
  const { staffMet = [] } = lead;
  const before = staffMet.find((entry) => entry.meetingId === meetingId);
  const isKnown = before?.staffPeopleIds.join() === staffPeopleIds.join();
  if (isKnown && !lead.isPassive()) return [];
  const others = staffMet.filter((entry) => entry !== before);
  const { communityId } = parties;
  leads.update(lead._id, { $set: { type, staffMet: [...others, met] } }, { communityId });
  return lead.isPassive() ? [parties] : [];
}

handleJobs(JOB_TYPES.PRIVATE_MEETING_LEAD_STAFF_COUNTER, countStaffMet);
