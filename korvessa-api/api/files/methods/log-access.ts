/*
 * Keeps records of who opens which file and for how long. One method creates a record once the
 * file proves readable, and answers its id; the other updates that record while the viewing goes
 * on. Creating also passes on the interest in a watched video, which updating does not, so a long
 * viewing is told once. In both, the last mixin listed runs first.
 */
import { noteInterest } from "korvessa-api/api/leads/interest";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { creatable, loginRequired, scoped, updatable } from "korvessa-api/utils/methods";
import { personAttached } from "korvessa-api/utils/methods/person-attached";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { methodCreate, methodUpdate } from "korvessa-schema/types/helpers";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { FILE_ACCESS_TYPES } from "korvessa-utilities/constants/files";

/**
 * These are the fields a caller may state about an access; the person is attached by a mixin
 * instead.
 */
const createSchema = methodCreate(
  FileAccessLogSchema.pick("fileId", "fileName", "isVideo", "_context", "type"),
);

/** Nobody opens what they cannot read. */
const ofReadableFile = step((call, argument, next) => {
  const _id = textOf(argument["doc"], "fileId") ?? "";
  // A function rather than a value, so that a simulation, which is let through, never runs the
  // query.
  const isThere = () =>
    selectReadable(new Viewer(call, call.userId), COLLECTIONS_NAMES.FILES, { selector: { _id } }).values()
      .length > 0;
  // An unreadable file and one that does not exist get the same error, so the answer does not tell
  // them apart.
  if (!call.isSimulation && !isThere()) throw new MethodError(NOT_FOUND_ERROR, "There is no such file.");
  return next?.(argument);
});

/** Tells a booth who has watched a video there. Players go on reporting, but a viewing has one record. */
const toldToBooth = step((call, argument, next) => {
  // The record is created first; if that throws, no interest is noted.
  const id = next?.(argument);
  const { doc } = argument;
  // Other types of access leave no trace with the leads.
  if (isServer && textOf(doc, "type") === FILE_ACCESS_TYPES.WATCH) {
    // The place comes from the context that the caller sent along, not from the file's own record.
    const place = memberOf(doc, "_context");
    noteInterest("VIDEO_VIEW", call.personId, {
      communityId: call.communityId,
      organizationId: textOf(place, "organizationId"),
      meetingId: textOf(place, "meetingId"),
    });
  }
  return id;
});

/** Notes that the caller has opened a file. Answers the record's id. */
export const logFileAccessMethod = new ValidatedMethod<DocumentOf<typeof createSchema>, string>({
  name: "files/accessLog#create",
  schema: createSchema,
  authorizable: { loggedInOnly: true },
  mixins: [
    creatable(COLLECTIONS_NAMES.FILE_ACCESS_LOGS),
    toldToBooth,
    personAttached(),
    ofReadableFile,
    scoped,
    loginRequired(),
  ],
});

/**
 * Unlike creation, this takes neither fileId nor type: an update names no file, and so its method
 * does without ofReadableFile.
 */
const updateSchema = methodUpdate(
  FileAccessLogSchema.pick("endedAt", "fileName", "isVideo", "_context", "_plusPlayedSeconds"),
);

/** Notes how long the caller has gone on watching. */
export const updateFileAccessMethod = new ValidatedMethod<DocumentOf<typeof updateSchema>, number>({
  name: "files/accessLog#update",
  schema: updateSchema,
  authorizable: { loggedInOnly: true },
  mixins: [updatable(COLLECTIONS_NAMES.FILE_ACCESS_LOGS), personAttached(), scoped, loginRequired()],
});
