import { collectedRecordOf } from "korvessa-collections/models/record";
import personSchema from "korvessa-schema/models/people/person";

/** Somebody who has a user, in whatever communities he takes part. */
export default class Person extends collectedRecordOf(personSchema) {}
