import { mayRead } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/** Whoever takes part in a survey must be able to see it: in a private meeting that are its members. */
export function requireReadable(call: MethodInvocation, surveyInstanceId: string): void {
  const viewer = new Viewer(call, call.userId);
  if (!mayRead(viewer, COLLECTIONS_NAMES.SURVEYS_INSTANCES, { _id: surveyInstanceId }))
    throw new MethodError(NOT_FOUND_ERROR, "This poll could not be found.");
}
