import { getCollection } from "korvessa-platform/collection/registry";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type SurveyInstance from "korvessa-collections/models/survey-instance";
import { surveySchema } from "korvessa-schema/models/survey";
import {
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

type SubmissionTexts = Readonly<Record<"submissionText" | "changeAnswerText" | "answerAgainText", string>>;

const FREE_TEXT_TYPES: readonly (string | undefined)[] = [ATTRIBUTE_TYPE_STRING, ATTRIBUTE_TYPE_RICH_TEXT];

/** A questionnaire or a poll, wherever it is asked. */
export default class Survey extends collectedRecordOf(surveySchema) {
  /** The questions, in their order. */
  getAttributes(): Attribute[] {
    const { attributesIds: ids = [], communityId } = this;
    if (ids.length === 0) return [];
    const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
    const questions = attributes.find({ _id: { $in: ids }, communityId }).fetch();
    return questions.sort((one, other) => ids.indexOf(one._id) - ids.indexOf(other._id));
  }

  /** Whether members write everything themselves, as when they ask a speaker. */
  isFreeTextPoll(): boolean {
    const questions = this.getAttributes();
    return questions.length > 0 && questions.every(({ type }) => FREE_TEXT_TYPES.includes(type));
  }

  /** Everybody has one vote, but may ask as much as they like. */
  canVoteAgain(): boolean {
    return this.isFreeTextPoll();
  }

  /** What stands below the results for somebody who has answered. */
  getSubmissionTexts(): SubmissionTexts {
    if (this.type === SURVEY_TYPES.EVALUATION)
      return {
        submissionText: "Thank you, your ratings have been submitted.",
        changeAnswerText: "Change your ratings",
        answerAgainText: "",
      };
    return this.isFreeTextPoll()
      ? {
          submissionText: "Your entry has been submitted.",
          changeAnswerText: "Change your entry",
          answerAgainText: "submit another one",
        }
      : {
          submissionText: "Your vote has been submitted.",
          changeAnswerText: "Change your vote",
          answerAgainText: "vote again",
        };
  }

  /** The only place where the survey is asked; nothing when there are several. */
  getUniqueInstanceOrNull(): SurveyInstance | null {
    const { _id: surveyId, communityId } = this;
    const instances = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    const found = instances.find({ surveyId, communityId, removedAt: null }, { limit: 2 }).fetch();
    return found.length === 1 ? (found[0] ?? null) : null;
  }
}
