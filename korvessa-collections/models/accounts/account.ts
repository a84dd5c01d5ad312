import { collectedRecordOf } from "korvessa-collections/models/record";
import accountSchema from "korvessa-schema/models/account";

/** A customer, to whom communities belong. */
export default class Account extends collectedRecordOf(accountSchema) {}
