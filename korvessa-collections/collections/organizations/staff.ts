import { getCollection } from "korvessa-platform/collection/registry";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { omit } from "korvessa-vendor/lodash";

type Place = Readonly<{ communityId: string; organizationId: string; personId: string }>;

/** What follows when somebody joins the staff of a booth, or leaves it. */
export function followStaff({ communityId, organizationId, personId }: Place): void {
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).table;
  const booths = staff
    .find({ selector: { communityId, personId } })
    .map((membership) => String(membership["organizationId"]));
  const isStaff = booths.includes(organizationId);
  markProfile({ communityId, personId }, booths);
  markLead({ communityId, organizationId, personId }, isStaff);
  if (!isStaff) passCallsOn({ communityId, personId }, organizationId);
}

/** Whoever has left a booth, or works for another one, takes no call to it: the time of what rings at them is up. */
function passCallsOn(
  { communityId, personId: responderId }: Pick<Place, "communityId" | "personId">,
  organizationId: string | Readonly<{ $ne: string | null }>,
): void {
  const ringing = { communityId, organizationId, responderId, respondedAt: null, endedAt: null };
  const calls = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW);
  for (const { _id: talkNowId } of calls.find({ ...ringing, cancelledAt: null }).fetch())
    createJob({ type: JOB_TYPES.TALK_NOW_ROUTE_CALL, params: { talkNowId, responderId } });
}

/** A profile names one booth: that of an earlier one, as long as the person is staff there. */
function markProfile(own: Pick<Place, "communityId" | "personId">, booths: readonly string[]): void {
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const present = profiles.findOne(own, { fields: { staffOrganizationId: 1 } })?.staffOrganizationId;
  if (present ? !booths.includes(present) : booths.length > 0) nameBooth(own, booths[0]);
}

/** Says in a profile for which booth the person works: they have its rights, and those of no other. */
export function nameBooth(own: Pick<Place, "communityId" | "personId">, booth: string | undefined): void {
  const { communityId } = own;
  const selector = { ...own, staffOrganizationId: { $ne: booth ?? null } };
  const modifier = booth ? { $set: { staffOrganizationId: booth } } : { $unset: { staffOrganizationId: "" } };
  const options = { communityId, shouldSynchronize: () => false };
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  profiles.update(selector, modifier, options, buildNoopThrow());
  passCallsOn(own, { $ne: booth ?? null });
}

/**
 * An organisation's own people are no leads of it, whatever they did before. Who is none of them any more is one again,
 * also for what they did meanwhile: they may have been taken for staff by mistake.
 */
function markLead(place: Place, isOrganizationStaff: boolean): void {
  const { communityId, organizationId } = place;
  const lead = getCollection(COLLECTIONS_NAMES.LEADS).findOne(place);
  if (!lead) return;
  const interactions = lead.interactions.map((each) => omit(each, "isOrganizationStaff"));
  const $set = { isOrganizationStaff, ...(!isOrganizationStaff && { interactions }) };
  getCollection(COLLECTIONS_NAMES.LEADS).update(lead._id, { $set }, { communityId }, buildNoopThrow());
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
  profiles.findOne({ organizationId, communityId })?.updateCounts();
}
