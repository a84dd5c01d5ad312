import { creatable, loginRequired, scoped, updatable } from "korvessa-api/utils/methods";
import personAttached from "korvessa-api/utils/methods/person-attached";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import type { DocumentOf } from "korvessa-schema/schema";
import { methodCreate, methodUpdate } from "korvessa-schema/types/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const createSchema = methodCreate(
  FileAccessLogSchema.pick("fileId", "fileName", "isVideo", "_context", "type"),
);

/** Notes that the caller has opened a file. Answers the record's id. */
export const logFileAccessMethod = new ValidatedMethod<DocumentOf<typeof createSchema>, string>({
  name: "files/accessLog#create",
  schema: createSchema,
  mixins: [creatable(COLLECTIONS_NAMES.FILE_ACCESS_LOGS), personAttached(), scoped, loginRequired()],
});

const updateSchema = methodUpdate(
  FileAccessLogSchema.pick("endedAt", "fileName", "isVideo", "_context", "_plusPlayedSeconds"),
);

/** Notes how long the caller has gone on watching. */
export const updateFileAccessMethod = new ValidatedMethod<DocumentOf<typeof updateSchema>, number>({
  name: "files/accessLog#update",
  schema: updateSchema,
  mixins: [updatable(COLLECTIONS_NAMES.FILE_ACCESS_LOGS), personAttached(), scoped, loginRequired()],
});
