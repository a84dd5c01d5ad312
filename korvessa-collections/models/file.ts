/*
 * Adds to a stored file the role under which permissions treat it, a lookup of the person behind
 * its personId, and a test for video that weighs several of its fields.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Person from "korvessa-collections/models/people/person";
import { collectedRecordOf } from "korvessa-collections/models/record";
import fileDocumentSchema from "korvessa-schema/models/file";
import { hasEmbedVideos } from "korvessa-utilities/common/embed-videos";
import { isVideo } from "korvessa-utilities/common/file";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const { VIDEO_UPLOADED, VIDEO_EXTERNAL } = FILE_TYPES;

/** A handout, a document or a video. */
export default class File extends collectedRecordOf(fileDocumentSchema) {
  /** As what permissions see it. */
  _roles(): string[] {
    return [TARGET_ROLES.FILE];
  }

  /** Who has added the file. */
  owner(): Person | undefined {
    return getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(this.personId);
  }

  isVideo(): boolean {
    const { mimetype, type, url } = this;
    // The bare name calls the imported helper, not this method, so there is no recursion. One sign
    // is enough: a file of type VIDEO_EXTERNAL counts even when its mimetype says nothing, and the
    // url is examined only when the other three tests fail.
    return isVideo(mimetype) || type === VIDEO_UPLOADED || type === VIDEO_EXTERNAL || hasEmbedVideos(url);
  }
}
