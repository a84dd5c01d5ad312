/*
 * Leads from a stored record of file use to the file and to the user's profile in the same
 * community, querying again on each call.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type File from "korvessa-collections/models/file";
import { recordOf } from "korvessa-collections/models/record";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** One person's use of one file. */
export default class FileAccessLog extends recordOf(FileAccessLogSchema) {
  getFile(): File | undefined {
    return getCollection(COLLECTIONS_NAMES.FILES).findOne(this.fileId);
  }

  getProfileId(): string | undefined {
    const { personId, communityId } = this;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    // Only the _id is fetched, as nothing else of the profile is used; without a match the result
    // is undefined.
    return profiles.findOne({ personId, communityId }, { fields: { _id: 1 } })?._id;
  }
}
