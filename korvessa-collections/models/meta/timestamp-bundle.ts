/*
 * Gives the records of one schema a class, and adds nothing to it.
 */
import { collectedRecordOf } from "korvessa-collections/models/record";
import { TimestampBundleSchema } from "korvessa-schema/models/meta/timestamp-bundle";

export default class TimestampBundle extends collectedRecordOf(TimestampBundleSchema) {}
