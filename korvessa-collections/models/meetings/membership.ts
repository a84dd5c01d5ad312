import { collectedRecordOf } from "korvessa-collections/models/record";
import membershipSchema from "korvessa-schema/models/meetings/membership";

/** The part of one person in one meeting. */
export default class Membership extends collectedRecordOf(membershipSchema) {}
