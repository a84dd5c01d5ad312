import { collectedRecordOf } from "korvessa-collections/models/record";
import { termsSchema } from "korvessa-schema/models/terms";

/** The wording of one message of the interface. */
export default class Term extends collectedRecordOf(termsSchema) {}
