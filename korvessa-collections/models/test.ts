import { recordOf } from "korvessa-collections/models/record";
import testSchema from "korvessa-schema/models/test";

/** A run of automated tests against a running system. */
export default class Test extends recordOf(testSchema) {}
