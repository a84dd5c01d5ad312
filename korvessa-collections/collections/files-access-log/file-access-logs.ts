import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import FileAccessLog from "korvessa-collections/models/file-access-log";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who has opened which file, and watched how much of it. */
class FileAccessLogsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.FILE_ACCESS_LOGS,
    schema: FileAccessLogSchema,
    record: FileAccessLog,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
      file: COLLECTIONS_NAMES.FILES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "file-access-logs": FileAccessLogsCollection;
  }
}

export const FileAccessLogs = builder(FileAccessLogsCollection, COLLECTIONS_NAMES.FILE_ACCESS_LOGS);
