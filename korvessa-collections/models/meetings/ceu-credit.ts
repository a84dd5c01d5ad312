import { collectedRecordOf } from "korvessa-collections/models/record";
import { ceuCreditSchema } from "korvessa-schema/models/meetings/ceu-credit";

/** Credits that somebody has got for a meeting. */
export default class CeuCreditModel extends collectedRecordOf(ceuCreditSchema) {}
