/*
 * Awards the author of a survey answer, with the survey instance as reference.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export function answerSurvey({ id }: Readonly<{ id: string }>): Award | undefined {
  const answer = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS).findOne(id);
  if (!answer) return undefined;
  const { surveyInstanceId } = answer;
  // Without an author's profile, `profileId` is undefined and `awardPointsForActivity` gives
  // nothing.
  return { profileId: answer.getAuthorProfile({ _id: 1 })?._id, refIds: { surveyInstanceId } };
}
