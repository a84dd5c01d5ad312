import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { asList, ownValue } from "korvessa-collections/collections/surveys/helpers/fold";
import { textsIn } from "korvessa-collections/collections/surveys/helpers/texts";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { recursiveTrim } from "korvessa-utilities/common/string";
import {
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_RATING,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR, NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

export type Vote = Readonly<{
  surveyInstanceId: string;
  communityId: string;
  /** Who answers. */
  personId: string;
  answersByAttributeKey: Readonly<Fields>;
  /** Else who may answer again gives another answer. */
  shouldReplaceLastVote?: boolean | undefined;
}>;

/**
 * All who see the results get all that was written: so many characters in one text, and so many texts of one person.
 */
const LONGEST_TEXT = 5000;
const MOST_ANSWERS = 50;

/** Stores what somebody answers, as far as the questions allow it. Answers the id of their answer. */
export function answer(vote: Vote): string {
  const { surveyInstanceId: _id, communityId, personId, shouldReplaceLastVote = false } = vote;
  return atomic(() => {
    const instance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({
      _id,
      communityId,
      removedAt: null,
    });
    const survey = instance?.getSurvey();
    if (!instance || !survey || instance.isHiddenFrom(personId))
      throw new MethodError(NOT_FOUND_ERROR, "This poll could not be found.");
    if (instance.isClosed) throw new MethodError(NOT_ALLOWED_ERROR, "This poll is closed.");
    if (instance.isEvaluation() && instance.canSeeResults(personId))
      throw new MethodError(NOT_ALLOWED_ERROR, "Who reads the ratings of a session gives none.");

    const answers = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS);
    const own = { surveyInstanceId: _id, surveyId: survey._id, personId, communityId };
    const last = answers.findOne(own, { sort: { createdAt: -1 } });
    const isAnother = !last || (survey.canVoteAgain() && !shouldReplaceLastVote);
    const given = survey.getAttributes().flatMap((question) => {
      const value = accept(question, ownValue(vote.answersByAttributeKey, question.name ?? ""));
      const previous = ownValue(last?.answersByAttributeKey, question.name ?? "");
      if (value === undefined) return [];
      const kept = keepVotes(value, previous);
      return [[question.name ?? "", isAnother ? kept : keepHidden(kept, previous)] as const];
    });
    if (given.length === 0) throw new MethodError(INVALID_ERROR, "Answer required");
    const answersByAttributeKey = Object.fromEntries(given);

    if (isAnother) {
      if (last && answers.find(own).count() >= MOST_ANSWERS)
        throw new MethodError(NOT_ALLOWED_ERROR, `Nobody answers more than ${MOST_ANSWERS} times.`);
      return answers.insert({ ...own, answersByAttributeKey });
    }
    answers.update(last._id, { $set: { answersByAttributeKey } }, { communityId });
    return last._id;
  });
}

/** The answer in the shape that its question has; nothing when it is none. */
function accept(question: Attribute, value: unknown): unknown {
  switch (question.type) {
    case ATTRIBUTE_TYPE_LABELS: {
      const offered = question.getLabelSetLabelsIds();
      const chosen = offered.filter((id) => asList(value).includes(id));
      return chosen.length > 0 ? chosen.slice(0, question.allowMultiple ? chosen.length : 1) : undefined;
    }
    case ATTRIBUTE_TYPE_RATING: {
      const rating = Number(value ?? 0);
      return rating > 0 && rating <= (question.ratingCount ?? 5) ? rating : undefined;
    }
    case ATTRIBUTE_TYPE_STRING:
    case ATTRIBUTE_TYPE_RICH_TEXT: {
      const [text] = recursiveTrim(textsIn(value));
      if (text && text.length > LONGEST_TEXT)
        throw new MethodError(INVALID_ERROR, "This answer is too long.");
      return text ? { text } : undefined;
    }
    default:
      return undefined;
  }
}

/** Votes belong to a text: who sends the same again keeps them, and nobody brings any with them. */
const keepVotes = (value: unknown, previous: unknown): unknown =>
  ownValue(value, "text") !== undefined && ownValue(value, "text") === ownValue(previous, "text")
    ? previous
    : value;

/** What a moderator has hidden comes back by them alone, however its author changes it. */
const keepHidden = (value: unknown, previous: unknown): unknown =>
  isFields(value) && ownValue(previous, "isHidden") ? { ...value, isHidden: true } : value;
