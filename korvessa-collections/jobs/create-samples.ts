/*
 * Fills a community with sample labels, people, locations, organizations and, if wanted, sessions.
 * The job's data is turned into an ordered list of kinds, each with its ids and a function that
 * makes one document; make works through them and skips ids that exist, so a job that runs again
 * carries on with what is lacking. Afterwards the documents made in this run are marked as
 * samples.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { othersTurn } from "korvessa-platform/turns";
import { findLabelSets } from "korvessa-collections/collections/communities/data-creators/attributes";
import type Community from "korvessa-collections/models/communities/community";
import {
  type Attendance,
  findSamplePeople,
  makeLabel,
  makeListener,
  makeLocation,
  makeMeeting,
  makeOrganization,
  makePerson,
  sizesOf,
} from "korvessa-collections/jobs/samples/makers";
import { sampleIds } from "korvessa-collections/jobs/samples/sample-ids";
import { wantedSamples } from "korvessa-collections/jobs/samples/wanted";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { once, sampleSize } from "korvessa-vendor/lodash";

const {
  COMMUNITIES,
  LABELS,
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
} = COLLECTIONS_NAMES;

type Samples = Readonly<{
  collectionName: string;
  ids: readonly string[];
  /**
   * The index is the id's place in ids; sessions relies on it to find the sizes of a meeting and
   * the seat of a listener.
   */
  make: (id: string, index: number) => void;
}>;

/** Makes the samples that are missing, one at a time. */
async function make(job: Job, { collectionName, ids, make: makeOne }: Samples): Promise<string[]> {
  const { table } = getCollection(collectionName);
  const made: string[] = [];
  for (const [index, _id] of ids.entries()) {
    job.signal.throwIfAborted();
    // An existing id is skipped but still uses up its index, so the ones after it keep their
    // places.
    if (table.count({ selector: { _id } }) > 0) continue;
    // All that makeOne writes for one sample belongs together; the pause for others comes after
    // it, outside the atomic step.
    atomic(() => makeOne(_id, index));
    made.push(_id);
    await othersTurn();
  }
  return made;
}

/** Sessions with their speakers, whom an audience joins one by one. */
function sessions(
  community: Community,
  { size, people }: Readonly<{ size: number; people: Attendance }>,
  findPeople: () => readonly string[],
): Samples[] {
  const { _id: communityId } = community;
  const meetingsIds = sampleIds(communityId, "M", size);
  // One entry for each listener, holding the meeting to join. With audiences of 2 and 3 the seats
  // are [m0, m0, m1, m1, m1], so the listener at index 3 joins m1. Seats are worked out anew on
  // each run, so sizesOf must give the same sizes for the same index, or the listeners still
  // lacking would join other meetings.
  const seats = meetingsIds.flatMap((meetingId, index) =>
    Array.from({ length: sizesOf(index, people).audience }, () => meetingId),
  );
  const listenersIds = sampleIds(communityId, "A", seats.length);
  return [
    {
      collectionName: MEETINGS,
      ids: meetingsIds,
      make: (id, index) =>
        makeMeeting(id, community, sampleSize(findPeople(), sizesOf(index, people).speakers)),
    },
    {
      collectionName: MEETINGS_MEMBERSHIPS,
      ids: listenersIds,
      make: (id, index) => makeListener(id, { communityId, meetingId: seats[index] ?? "" }, findPeople()),
    },
  ];
}

/** Fills a community, so that there is something to see. What is there already, the job leaves alone. */
async function createSamples(job: Job): Promise<void> {
  const { communityId, user, location, organizations, meetings } = wantedSamples.parse(job.data);
  const community = getCollection(COMMUNITIES).findOne(communityId);
  if (!community) return;

  const labels = (
    of: string,
    wanted?: Readonly<{ size: number; labelSetId?: string | undefined }>,
  ): Samples => {
    // The label set named in the job comes first, then the first one found for this kind of
    // document. If there is neither, the list of ids is empty and no labels are made.
    const labelSetId = wanted?.labelSetId ?? findLabelSets(communityId, of)[0]?._id ?? "";
    return {
      collectionName: LABELS,
      ids: labelSetId ? sampleIds(labelSetId, "L", wanted?.size) : [],
      make: (id) => makeLabel(id, { communityId, labelSetId }),
    };
  };
  const { meeting } = meetings ?? {};
  const profilesIds = sampleIds(communityId, "P", user?.size);
  // The people are looked up at the first call and then kept for the whole job. That call must
  // come after the profiles are made, or sessions would draw on a list without them.
  const findPeople = once(() => findSamplePeople(communityId, profilesIds));
  // The order counts: sessions come last because their speakers and listeners are taken from the
  // profiles made before.
  const kinds: readonly Samples[] = [
    labels(ORGANIZATIONS_PROFILES, organizations?.label),
    labels(MEETINGS, meetings?.label),
    {
      collectionName: PEOPLE_PROFILES,
      ids: profilesIds,
      make: (id) => makePerson(id, community),
    },
    {
      collectionName: RESOURCES_LOCATIONS,
      ids: sampleIds(communityId, "R", location?.size),
      make: (id) => makeLocation(id, community),
    },
    {
      collectionName: ORGANIZATIONS_PROFILES,
      ids: sampleIds(communityId, "C", organizations?.organization?.size),
      make: (id) => makeOrganization(id, community),
    },
    ...(meeting ? sessions(community, meeting, findPeople) : []),
  ];
  const made: (readonly [string, string])[] = [];
  for (const kind of kinds) for (const id of await make(job, kind)) made.push([kind.collectionName, id]);

  // What follows from one sample is written to others, which then count as somebody's own.
  for (const [collectionName, _id] of made) {
    if (collectionName === MEETINGS_MEMBERSHIPS) continue;
    getCollection(collectionName).table.update({ _id }, { $set: { isSample: true } });
    await othersTurn();
  }
}

handleJobs(JOB_TYPES.CREATE_SAMPLES, createSamples);
