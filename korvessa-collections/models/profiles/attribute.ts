import { recordOf } from "korvessa-collections/models/record";
import attributeSchema from "korvessa-schema/models/profiles/attribute";

/** A field that a community has added to its records, or a question of a survey. */
export default class Attribute extends recordOf(attributeSchema) {}
