/*
 * Puts together the collection of files from its name, schema, record class, associations and a
 * row of mixins. The class has no methods of its own, so reading, hooks and removal are as the
 * mixins give them. What builder returns is exported both by name and as the default, so either
 * import gets the same value.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { environmentable } from "korvessa-collections/collections/mixins/environmentable";
import hooks from "korvessa-collections/collections/mixins/hooks";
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
  trackRemoves(),
  redisNamespaceble,
  queryable2(filesQueries),
  persistable,
  removable,
) {}

/**
 * Declaration merging: the registry's interface gains the key "files" with this class as its type,
 * and no code runs for it.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    files: FilesCollection;
  }
}

/**
 * Runs once, when the module is first loaded. It takes the same name constant that stored was
 * given above; the two have to agree.
 */
export const Files = builder(FilesCollection, COLLECTIONS_NAMES.FILES);

export default Files;
