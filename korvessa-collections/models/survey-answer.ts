/*
 * Ties a set of survey answers to its survey and its author, each looked up in its own collection
 * when asked for.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type Survey from "korvessa-collections/models/survey";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What one person has answered to the questions of a survey, in one place where it is asked. */
export default class SurveyAnswer extends collectedRecordOf(surveyAnswerSchema) {
  getSurvey(): Survey | undefined {
    return getCollection(COLLECTIONS_NAMES.SURVEYS).findOne(this.surveyId);
  }

  getAuthorProfile(fields: FieldChoice = {}): Profile | undefined {
    const { personId, communityId } = this;
    // The person alone would not be enough, since a profile belongs to one community: both ids
    // together pick the one under which the answer was given.
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId }, { fields });
  }
}
