/*
 * Creates or updates one person's membership in a meeting. The mixins run from the last listed to
 * the first: scope and permission come before ownMembership, which finds the meeting and cuts the
 * argument down to what the caller may set. Then checkRestrictions opens a transaction, and the
 * write by upsertable happens inside it, so the seat that was checked is still free when it is
 * taken.
 */
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped, upsertable } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import checkRestrictions from "korvessa-api/api/meetings/memberships/methods/check-restrictions";
import { findMeeting, isThereFor } from "korvessa-api/api/meetings/memberships/methods/meeting";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import membershipsUpsertSchema from "korvessa-schema/api/meetings/memberships/upsert";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { pick } from "korvessa-vendor/lodash";

/** What became of the call; for a new member also whether they wait for a seat. */
export type Joined = UpdateResult & Readonly<{ isWaitListed?: boolean | undefined }>;

/**
 * Reads the new membership back, because the update result does not say whether the person has to
 * wait. Without an inserted id the result passes through unchanged.
 */
const withWaitList = (result: UpdateResult): Joined => {
  const { insertedId } = result;
  const membership = insertedId
    ? collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(insertedId)
    : undefined;
  return membership ? { ...result, isWaitListed: membership.isWaitListed } : result;
};

/**
 * Ties the person to one meeting of the community. As what somebody comes, and whether they have to wait, only an
 * administrator says.
 */
const ownMembership = step((call, { selector, changes }, next) => {
  const meetingId = textOf(selector, "meetingId");
  const meeting = findMeeting(meetingId, call);
  // A browser may lack the meeting, so a simulated call goes on without it. The server refuses a
  // missing meeting and a private one the caller was not asked to with the same error.
  if (!call.isSimulation && !(meeting && isThereFor(meeting, call)))
    throw new MethodError(NOT_FOUND_ERROR, "This meeting could not be found.", { meetingId });
  const own = { personId: textOf(selector, "personId"), meetingId };
  const given =
    isFields(changes) && isAdministrator(call.personId, call.communityId)
      ? pick(changes, ["rolesIds", "_waitListNow"])
      : {};
  // The changes are built anew from the permitted fields, so whatever else the client sent is
  // dropped here. A member who asks to be a speaker passes on only person and meeting.
  return next?.({ selector: own, changes: { ...given, ...own } });
});

/** Puts a meeting on somebody's agenda. The answer tells a new member whether they have to wait for a seat. */
const membershipsUpsert = new ValidatedMethod<DocumentOf<typeof membershipsUpsertSchema>, Joined>({
  name: "meetings/memberships#upsert",
  isPrompt: true,
  schema: membershipsUpsertSchema,
  authorizable: { extractors: { getPersonId: ({ selector }) => memberOf(selector, "personId") } },
  mixins: [
    upsertable(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS, withWaitList),
    checkRestrictions(),
    ownMembership,
    permissable({
      target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
      can: CRUD.CREATE,
      group: GROUPS.MEETINGS,
      // Permission is asked before ownMembership has run, so the selector is still as the client
      // sent it. A meeting id that is not a string finds nothing and becomes null.
      getContext({ selector }) {
        return { meeting: findMeeting(memberOf(selector, "meetingId"), this) ?? null };
      },
    }),
    scoped,
  ],
});

export default membershipsUpsert;
