/*
 * Two methods change a meeting, and both share one schema and one generic update. Each puts its
 * own step between the caller and that update: the step insists on a meeting id, checks what the
 * caller may do, and passes on a reduced or extended set of changes through next. The general
 * method also turns a list of recipients into roles, while the video method lets a single field
 * through.
 */
import { requireMayChange, requireMayInvite, requireMayShowVideos } from "korvessa-api/api/meetings/access";
import { givenFields, invitedIn } from "korvessa-api/api/meetings/methods/given-fields";
import { getPeopleRoles } from "korvessa-api/api/meetings/methods/helpers";
import { scoped, updatable } from "korvessa-api/utils/methods";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import updateSchema from "korvessa-schema/api/meetings/update";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import { pick } from "korvessa-vendor/lodash";

type Argument = DocumentOf<typeof updateSchema>;

/**
 * An empty id counts as missing, so no later step runs without a definite meeting. The selector
 * travels with the error as its details.
 */
function requireId(selector: unknown): string {
  const meetingId = textOf(selector, "_id");
  if (!meetingId) throw new MethodError(INVALID_ERROR, "meetingId is required", selector);
  return meetingId;
}

const invitation = step((call, { selector, changes }, next) => {
  const meetingId = requireId(selector);
  const given = isFields(changes) ? changes : {};
  // A simulation loads no meeting, so the labels are undefined below and nobody counts as present
  // yet.
  const meeting = call.isSimulation ? undefined : requireMayChange(call, meetingId);
  const fields = givenFields(call, given, meeting?.labelsIds);
  const recipientsIds = invitedIn(given);
  // Without a recipient list, or when the permitted fields already hold _peopleRoles, there is
  // nothing to work out. An empty list is still a list and goes on.
  if (!recipientsIds || "_peopleRoles" in fields) return next?.({ selector, changes: fields });
  const present = meeting?.peopleIds() ?? [];
  // Only newcomers need the right to invite: with a and b present and b and c given, just c is
  // checked. The roles below are still built from the full list, b and c.
  const invited = recipientsIds.filter((id) => !present.includes(id));
  if (invited.length > 0) requireMayInvite(call, invited);
  const _peopleRoles = getPeopleRoles({ ...participant(call), recipientsIds, meetingId });
  return next?.({ selector, changes: { ...fields, _peopleRoles } });
});

/** Changes a meeting. Answers how many were changed. */
export const meetingUpdate = new ValidatedMethod<Argument, number>({
  name: "meetings/meetings#update",
  schema: updateSchema,
  authorizable: { loggedInOnly: true },
  mixins: [updatable(COLLECTIONS_NAMES.MEETINGS), invitation, scoped],
});

const videoRelease = step((call, { selector, changes }, next) => {
  const meetingId = requireId(selector);
  if (!call.isSimulation) requireMayShowVideos(call, meetingId);
  // Everything but this one field is dropped, because the check above covers the videos and no
  // other change.
  return next?.({ selector, changes: pick(changes, ["releaseVideoOnStart"]) });
});

/** Says whether a meeting's videos can be seen from its start on, and nothing else. */
export const meetingUpdateVideoSettings = new ValidatedMethod<Argument, number>({
  name: "meetings/meetings#updateVideoSettings",
  schema: updateSchema,
  authorizable: { loggedInOnly: true },
  mixins: [updatable(COLLECTIONS_NAMES.MEETINGS), videoRelease, scoped],
});
