import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findMeeting } from "korvessa-api/api/meetings/memberships/methods/meeting";
import { isOffWhileLonely } from "korvessa-collections/collections/meetings/left-alone";
import { MethodError } from "korvessa-platform/errors";
import { schema } from "korvessa-schema/api/meetings/memberships/update-role";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

type Argument = DocumentOf<typeof schema>;

const { ATTENDEE, CANCELED, DECLINED, TENTATIVE, UNRESPONDED } = ROLES_KEYS;

/** What somebody can answer to an invitation. The other roles are given, not taken. */
const ANSWERS: readonly RoleKey[] = [ATTENDEE, CANCELED, DECLINED, TENTATIVE, UNRESPONDED];

const isAnswer = (key: unknown): key is RoleKey => ANSWERS.some((answer) => answer === key);

const findMembership = (_id: unknown) =>
  typeof _id === "string"
    ? collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne({ _id })
    : undefined;

/** The right to answer is asked for a private meeting, so it holds for that one alone. */
const answer = step((call, { membershipId, meetingId, roleKey }) => {
  const { communityId, personId } = participant(call);
  const membership = findMembership(membershipId);
  if (!membership || membership.meetingId !== meetingId) return 0;
  const meeting = findMeeting(meetingId, call);
  // Who answers a notification may not have the meeting in the browser. The server has.
  if (!meeting && call.isSimulation) return 0;
  if (!meeting?.isPrivate || !isAnswer(roleKey))
    throw new MethodError(PERMISSION_DENIED_ERROR, "Only invitations to private meetings can be answered.");
  // Notifications and pages may offer it still. Whoever has declined by mistake comes after all.
  if (meeting.canceledAt && !(membership.includesDeclinedRole() && isOffWhileLonely(meeting)))
    throw new MethodError(NOT_ALLOWED_ERROR, "This meeting has been canceled.");
  const memberships = collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  return memberships.updateRole(roleKey, { communityId, personId, membershipId: membership._id });
});

/** Accepts, declines or calls off a private meeting. Answers how many memberships have changed. */
export const updateRole = new ValidatedMethod<Argument, number>({
  name: "meetings/memberships#updateRole",
  schema,
  authorizable: {
    extractors: { getPersonId: ({ membershipId }) => findMembership(membershipId)?.personId },
  },
  mixins: [
    answer,
    permissable({
      target: TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP,
      can: CRUD.UPDATE,
      group: GROUPS.PRIVATE_MEETINGS,
      getContext({ meetingId }) {
        return { meeting: findMeeting(meetingId, this) ?? null };
      },
    }),
    scoped,
  ],
});
