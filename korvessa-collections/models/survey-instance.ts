import { collectedRecordOf } from "korvessa-collections/models/record";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";

/** A survey as it is asked at one place. */
export default class SurveyInstance extends collectedRecordOf(surveyInstanceSchema) {}
