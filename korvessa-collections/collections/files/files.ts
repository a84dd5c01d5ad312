/*
 * Holds files, keeps their order, tells their places about them and answers who may change them.
 * After an insert the new id is written into the filesIds of the file's meeting and organisation;
 * after an update that marks files as removed, the server records them as gone. checkAllowCrud
 * looks up the file and the person, and leaves the decision to getFilePermissions. Order is kept
 * apart for each combination of community, meeting and organisation, as scopeTo tells orderable.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import {
  type FileContext,
  type FileRights,
  getFilePermissions,
} from "korvessa-collections/collections/files/rights";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { environmentable } from "korvessa-collections/collections/mixins/environmentable";
import hooks, { type AfterInsert, type AfterUpdate } from "korvessa-collections/collections/mixins/hooks";
import orderable from "korvessa-collections/collections/mixins/orderable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import File from "korvessa-collections/models/file";
import * as filesQueries from "korvessa-collections/query-builders/files";
import fileDocumentSchema from "korvessa-schema/models/file";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Handouts, documents and videos of meetings and organisations. */
class FilesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.FILES,
    schema: fileDocumentSchema,
    record: File,
    associations: {
      roles: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      person: COLLECTIONS_NAMES.PEOPLE,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  environmentable,
  orderable({ scopeTo: ["communityId", "_meetingId", "_organizationId"] }),
  trackRemoves(),
  redisNamespaceble,
  queryable2(filesQueries),
  persistable,
  removable,
) {
  /** The meeting or organisation to which a file is added lists it from then on. */
  override afterInsert(...[_id, document, options, context]: AfterInsert): void {
    super.afterInsert(_id, document, options, context);
    const { communityId, _meetingId, _organizationId } = document;
    // $addToSet keeps the list free of duplicates, should the id be there already.
    const listed = { $addToSet: { filesIds: _id } };
    const { MEETINGS, ORGANIZATIONS } = COLLECTIONS_NAMES;
    // The community is part of the condition, so a meeting of another community is not touched.
    if (_meetingId)
      getCollection(MEETINGS).update({ _id: _meetingId, communityId }, listed, { noHooks: true });
    // No community is asked for here, since events share an organisation's list of files. A file
    // that names both places is listed in both.
    if (_organizationId)
      getCollection(ORGANIZATIONS).update({ _id: _organizationId }, listed, { noHooks: true });
  }

  /** A deleted file is only marked, for good: devices are told as of those that are removed. */
  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    // Only a removedAt with a value counts: clearing it with null, or changing other fields, ends
    // here.
    if (!isServer || !modifier.$set?.["removedAt"]) return;
    // The files are found by the ids that the update changed, since its selector may no longer fit
    // them afterwards. Without ids $in is empty and finds nothing.
    this._trackRemovedItem({}, this.table.find({ selector: { _id: { $in: context.changedIds ?? [] } } }));
  }

  /**
   * What somebody may do with one file (`_id`), or with new ones at a meeting or an organisation. `userId` is their
   * person's or their profile's id; the server takes it from who has signed in.
   */
  checkAllowCrud({
    _id,
    userId,
    ...context
  }: FileContext & Readonly<{ _id?: string | undefined; userId: string }>): Required<FileRights> &
    Readonly<{ canUpdate: boolean }> {
    const { communityId } = context;
    // userId is first tried as the _id of a profile in this community; if no profile has it, it
    // counts as the person's id.
    const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ _id: userId, communityId });
    const rights = getFilePermissions({
      file: this.findOne(_id),
      personId: profile?.personId ?? userId,
      context,
    });
    // The rights are undefined when no place is found, and a meeting without a community leaves
    // canUploadVideos out; both come to false.
    const { canCreate = false, canDelete = false, canUploadVideos = false } = rights ?? {};
    // Updating has no rule of its own: whoever may delete a file may update it.
    return { canCreate, canUpdate: canDelete, canDelete, canUploadVideos };
  }

  findByOrganization({
    communityId,
    organizationId,
    additionalQuery = {},
  }: Readonly<{ communityId: string; organizationId: string; additionalQuery?: Selector }>): Cursor<File> {
    // The fixed fields come last, so additionalQuery can narrow the search but not replace the
    // community or the organisation.
    return this.find({ ...additionalQuery, communityId, _organizationId: organizationId });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    files: FilesCollection;
  }
}

export const Files = builder(FilesCollection, COLLECTIONS_NAMES.FILES);

export default Files;
