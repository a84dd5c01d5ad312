/*
 * Provides example documents and updates for surveys, their instances and the answers given to
 * them, keyed by collection name. The instance and the answer both name the survey, and the answer
 * also names its instance.
 */
import { surveySchema } from "korvessa-schema/models/survey";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Puts the three documents in the same community with the same stamps.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * The instance's summary matches the answer below it: one answer to lunch picks option ID, so that
 * option has count 1 and percentage 100. The computed key [ID] uses the constant's value, not the
 * letters "ID". The survey update lowers entityCount from 1 to 0 and drops entityCollectionName
 * with it. Setting "answersByAttributeKey.wish" replaces that answer and keeps lunch.
 */
export const surveysSamples: Samples = {
  [COLLECTIONS_NAMES.SURVEYS]: sample(
    surveySchema,
    {
      name: "Lunch",
      type: "poll",
      entityCollectionName: "meetings",
      entityCount: 1,
      attributesIds: [ID],
      answersCount: 2,
      ...owned,
    },
    { $inc: { entityCount: -1 }, $unset: { entityCollectionName: "" } },
  ),
  [COLLECTIONS_NAMES.SURVEYS_INSTANCES]: sample(
    surveyInstanceSchema,
    {
      surveyId: ID,
      type: "poll",
      entityCollectionName: "meetings",
      entityId: ID,
      answersCount: 1,
      summary: { lunch: { answersCount: 1, [ID]: { count: 1, percentage: 100 } } },
      hiddenAnswers: {},
      _summary: {},
      isClosed: false,
      position: 0,
      ...owned,
    },
    { $set: { isClosed: true } },
  ),
  [COLLECTIONS_NAMES.SURVEYS_ANSWERS]: sample(
    surveyAnswerSchema,
    {
      surveyId: ID,
      surveyInstanceId: ID,
      personId: ID,
      answersByAttributeKey: { lunch: [ID], wish: { text: "Soup" } },
      ...owned,
    },
    { $set: { "answersByAttributeKey.wish": { text: "Bread" } } },
  ),
};
