import { collectedRecordOf } from "korvessa-collections/models/record";
import locationSchema from "korvessa-schema/models/resources/location";

/** A room or a booth. */
export default class Location extends collectedRecordOf(locationSchema) {}
