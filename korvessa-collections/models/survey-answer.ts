import { recordOf } from "korvessa-collections/models/record";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";

/** The answers of one person to one survey at one place. */
export default class SurveyAnswer extends recordOf(surveyAnswerSchema) {}
