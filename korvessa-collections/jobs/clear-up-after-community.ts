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
import { leaveFilesOf } from "korvessa-utilities/lib/files/own-files";
import { sortBy } from "korvessa-vendor/lodash";

const removedCommunity = schema({ communityId: Id, accountId: { ...Id, optional: true } });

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

/** Earlier versions have left people behind who are in no event, and users who are nobody. */
async function clearUpAccount(job: Job, accountId: string): Promise<void> {
  const people = { accountId, "membership.isKorvessaAdmin": { $ne: true } };
  await eachDocument(job, PEOPLE, people, ({ _id }) => {
    const own = { selector: { personId: _id }, limit: 1 };
    if (getCollection(PEOPLE_PROFILES).table.count(own) === 0) getCollection(PEOPLE).remove(_id);
  });
  await eachDocument(job, USERS, { accountId }, ({ _id: userId }) => forgetUser(userId));
}

/** Removes all that belonged to a community, a little at a time. One that is there again keeps everything. */
async function clearUpAfterCommunity(job: Job): Promise<void> {
  const { communityId, accountId } = removedCommunity.parse(job.data);
  if (getCollection(COMMUNITIES).findOne(communityId)) return;
  await eachDocument(job, MEETINGS, { communityId }, ({ _id }) => {
    const meeting = getCollection(MEETINGS).findOne(_id);
    if (meeting) removeVideoMeeting(meeting);
  });
  // Each change is noted in the bundles of its data, removals too: these go last.
  const isLast = ({ _name }: Collection): boolean => _name === COLLECTIONS_NAMES.TIMESTAMP_BUNDLES;
  for (const collection of sortBy(allCollections(), isLast))
    if (collection._name)
      await eachDocument(job, collection._name, { communityId }, (record) =>
        removeRecord(collection, record, communityId),
      );
  if (accountId) await clearUpAccount(job, accountId);
}

handleJobs(JOB_TYPES.CLEANUP_DATABASE, clearUpAfterCommunity);
