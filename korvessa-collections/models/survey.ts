import { collectedRecordOf } from "korvessa-collections/models/record";
import { surveySchema } from "korvessa-schema/models/survey";

/** A poll or an evaluation. */
export default class Survey extends collectedRecordOf(surveySchema) {}
