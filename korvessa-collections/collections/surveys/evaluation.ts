import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { createSessionEvaluation } from "korvessa-collections/collections/communities/data-creators/defaults/surveys/surveys";
import type Membership from "korvessa-collections/models/meetings/membership";
import type Survey from "korvessa-collections/models/survey";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, SURVEYS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** The survey in which members rate the sessions of an event; nothing where they don't. */
export const findEvaluation = (communityId: string): Survey | undefined =>
  getCollection(SURVEYS).findOne({ communityId, type: SURVEY_TYPES.EVALUATION, removedAt: null });

/** Has these sessions rated from their beginning on, for their speakers alone. Answers how many are new to it. */
const ask = ({ _id: surveyId, communityId }: Survey, entitiesIds: readonly string[]): number =>
  atomic(() => {
    const kind = { communityId, entityCollectionName: MEETINGS };
    const added = getCollection(SURVEYS).assignFromEntities({ ...kind, surveyId, entitiesIds });
    getCollection(SURVEYS_INSTANCES).update(
      { surveyId, communityId, onlySpeakersCanViewResults: { $ne: true } },
      { $set: { onlySpeakersCanViewResults: true, hideFromAttendeesUntilSessionStart: true } },
      { multi: true, communityId },
    );
    return added;
  });

/** The sessions at which somebody speaks, or leads through the talks. */
function findSessions(communityId: string): string[] {
  const onStage = { communityId, isSystem: { $ne: true }, key: { $ne: ROLES_KEYS.ATTENDEE } };
  const rolesIds = {
    $in: getCollection(MEETINGS_ROLES)
      .find(onStage)
      .map(({ _id }) => _id),
  };
  const parts = getCollection(MEETINGS_MEMBERSHIPS).find(
    { communityId, rolesIds },
    { fields: { meetingId: 1 } },
  );
  const _id = { $in: parts.fetch().flatMap(({ meetingId }) => meetingId ?? []) };
  const sessions = { _id, communityId, isPrivate: { $ne: true }, removedAt: null };
  return getCollection(MEETINGS)
    .find(sessions, { fields: { _id: 1 } })
    .map((session) => session._id);
}

/** Has all sessions of an event rated that have speakers. Answers how many there are, and how many are new to it. */
export const evaluateSessions = (communityId: string): Readonly<{ all: number; added: number }> =>
  atomic(() => {
    const sessions = findSessions(communityId);
    if (!findEvaluation(communityId)) {
      const surveyId = createSessionEvaluation(communityId);
      getCollection(SURVEYS).update(surveyId, { $set: { type: SURVEY_TYPES.EVALUATION } }, { communityId });
    }
    const evaluation = findEvaluation(communityId);
    return { all: sessions.length, added: evaluation ? ask(evaluation, sessions) : 0 };
  });

/** A session that gets its speaker later is rated like the others. */
export function evaluateWithSpeaker(membership: Membership): void {
  const { communityId, meetingId } = membership;
  const isOnStage = membership.getRoles().some((role) => !role.isSystem && !role.isAttendee());
  const evaluation = isOnStage && communityId ? findEvaluation(communityId) : undefined;
  if (evaluation && meetingId && !membership.getMeeting()?.isPrivate) ask(evaluation, [meetingId]);
}

/** Takes the survey off all sessions. What was answered goes soon. */
export function removeEvaluation({ _id: surveyId, communityId }: Survey): void {
  const surveys = getCollection(SURVEYS);
  const instances = getCollection(SURVEYS_INSTANCES).find({ surveyId, communityId }, { fields: { _id: 1 } });
  for (const { _id: surveyInstanceId } of instances.fetch())
    surveys.deleteSurvey({ communityId, surveyInstanceId });
  surveys.remove({ _id: surveyId, communityId });
}
