import { isAdministrator } from "korvessa-api/utils/access/standing";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import fileDocumentSchema from "korvessa-schema/models/file";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { omit, pick } from "korvessa-vendor/lodash";

/** What somebody who looks after files says of one. The rest is for the services that prepare videos. */
const DESCRIPTION = [
  "name",
  "url",
  "filename",
  "mimetype",
  "size",
  "client",
  "type",
  "keywords",
  "duration",
  "isHighlighted",
  "isDownloadEnabled",
  "isLivestreamEnabled",
] as const;

const PLACE = ["_meetingId", "_organizationId"] as const;

const placeSchema = fileDocumentSchema.pick("type", ...PLACE);

const requireRight = (isGranted: boolean): void => {
  if (!isGranted) throw new MethodError(PERMISSION_DENIED_ERROR, "You may not change these files.");
};

/** The rights of the caller at the meeting or organisation to which the file belongs, or is to belong. */
const rightsOf = (call: MethodInvocation, file: Readonly<Fields>) => {
  const { communityId, personId } = participant(call);
  return getCollection(COLLECTIONS_NAMES.FILES).checkAllowCrud({
    ...placeSchema.parse(pick(file, ["type", ...PLACE])),
    ...(typeof file["_id"] === "string" && { _id: file["_id"] }),
    communityId,
    userId: personId,
  });
};

/** Members describe a file; administrators write all that is the file's own. */
const ownFields = (
  { personId, communityId }: MethodInvocation,
  given: unknown,
  more: readonly string[] = [],
) => {
  const fields = isFields(given) ? given : {};
  return isAdministrator(personId, communityId)
    ? omit(fields, ["person", "roles"])
    : pick(fields, [...DESCRIPTION, ...more]);
};

/** Lets those add a file who may do so at the place that it names. */
export const addingFile = step((call, argument, next) => {
  if (call.isSimulation) return next?.(argument);
  const doc = ownFields(call, argument["doc"], PLACE);
  requireRight(rightsOf(call, doc).canCreate);
  return next?.({ ...argument, doc });
});

export const changingFile = step((call, { selector, changes }, next) => {
  if (call.isSimulation) return next?.({ selector, changes });
  requireRight(rightsOf(call, { _id: memberOf(selector, "_id") }).canUpdate);
  return next?.({ selector, changes: ownFields(call, changes) });
});

/** Each of the files that the call names, be it one. */
export const handlingFiles = step((call, argument, next) => {
  const { ids, id } = argument;
  if (!call.isSimulation)
    for (const _id of Array.isArray(ids) ? ids : [id]) requireRight(rightsOf(call, { _id }).canDelete);
  return next?.(argument);
});
