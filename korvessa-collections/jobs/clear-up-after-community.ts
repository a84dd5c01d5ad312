import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { removeVideoMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import { forgetUser } from "korvessa-collections/collections/people/removed-person";
import { profileAfterRemove } from "korvessa-collections/collections/profiles/after-remove";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import type { Document } from "korvessa-platform/documents/types";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { leaveFilesOf } from "korvessa-utilities/lib/files/own-files";
import { sortBy } from "korvessa-vendor/lodash";

const removedCommunity = schema({
  communityId: Id,
  accountId: { ...Id, optional: true },
  isSecond: { type: Boolean, optional: true },
});

/** By then nobody works any more at what had begun before the removal: calls, uploads, imports. */
const SECOND_AFTER = 3_600_000;

/** Nobody is left whom a single record could concern. */
const ALL = { allowKorvessaAdminRemoval: true, force: true, noHooks: true };

const { COMMUNITIES, MEETINGS, ORGANIZATIONS, ORGANIZATIONS_PROFILES, PEOPLE, PEOPLE_PROFILES, USERS } =
  COLLECTIONS_NAMES;

/** Whose profiles these are: the account knows them for as long as they take part in another event. */
const OWNERS = new Map<string, readonly [collection: string, field: string]>([
  [PEOPLE_PROFILES, [PEOPLE, "personId"]],
  [ORGANIZATIONS_PROFILES, [ORGANIZATIONS, "organizationId"]],
]);

/** Removes a record with what it alone has kept: its files, and the person or organisation of a last profile. */
function removeRecord(collection: Collection, record: Document, communityId: string): void {
  collection.remove({ _id: record._id, communityId }, ALL);
  leaveFilesOf([record]);
  const [owners, field] = OWNERS.get(String(collection._name)) ?? [];
  if (!owners || !field) return;
  const { allowKorvessaAdminRemoval } = ALL;
  const context = { ids: [record[field]] };
  profileAfterRemove(collection, getCollection(owners), context, false, "ids", field, {
    allowKorvessaAdminRemoval,
  });
}

/** Removes what names a community, a little at a time. */
async function removeAllOf(job: Job, communityId: string): Promise<void> {
  // Each change is noted in the bundles of its data, removals too: these go last.
  const isLast = ({ _name }: Collection): boolean => _name === COLLECTIONS_NAMES.TIMESTAMP_BUNDLES;
  for (const collection of sortBy(allCollections(), isLast))
    if (collection._name)
      await eachDocument(job, collection._name, { communityId }, (record) =>
        removeRecord(collection, record, communityId),
      );
}

/** The removed communities in which people of the account still have profiles. */
async function findGone(job: Job, accountId: string): Promise<ReadonlySet<string>> {
  const gone = new Set<string>();
  await eachDocument(job, PEOPLE, { accountId }, ({ _id: personId }) => {
    const own = { selector: { personId }, fields: { communityId: 1 } } as const;
    for (const { communityId } of getCollection(PEOPLE_PROFILES).table.find(own))
      if (typeof communityId === "string" && !getCollection(COMMUNITIES).findOne(communityId))
        gone.add(communityId);
  });
  return gone;
}

/** Earlier versions have left people behind who are in no event, users who are nobody, and parts of removed events. */
async function clearUpAccount(job: Job, accountId: string): Promise<void> {
  for (const communityId of await findGone(job, accountId)) await removeAllOf(job, communityId);
  const list = getCollection(COMMUNITIES).findOneContainerByAccountId(accountId);
  const profiles = getCollection(PEOPLE_PROFILES);
  const people = { accountId, "membership.isKorvessaAdmin": { $ne: true } };
  await eachDocument(job, PEOPLE, people, ({ _id: personId }) => {
    // Who has signed up where the events are listed may have yet to choose one, also when nobody can any more.
    if (list && profiles.findOne({ personId, communityId: list._id })) return;
    profileAfterRemove(profiles, getCollection(PEOPLE), { ids: [personId] }, false, "ids", "personId");
  });
  await eachDocument(job, USERS, { accountId }, ({ _id: userId }) => forgetUser(userId));
}

/** Removes all that belonged to a community. One that is there again keeps everything. */
async function clearUpAfterCommunity(job: Job): Promise<void> {
  const { communityId, accountId, isSecond } = removedCommunity.parse(job.data);
  if (getCollection(COMMUNITIES).findOne(communityId)) return;
  await eachDocument(job, MEETINGS, { communityId }, ({ _id }) => {
    const meeting = getCollection(MEETINGS).findOne(_id);
    if (meeting) removeVideoMeeting(meeting);
  });
  await removeAllOf(job, communityId);
  if (accountId) await clearUpAccount(job, accountId);
  if (isSecond) return;
  const params = { communityId, ...(accountId && { accountId }), isSecond: true };
  createJob({ type: JOB_TYPES.CLEANUP_DATABASE, params, options: { delay: SECOND_AFTER } });
}

handleJobs(JOB_TYPES.CLEANUP_DATABASE, clearUpAfterCommunity);
