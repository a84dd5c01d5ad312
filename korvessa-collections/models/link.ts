import { recordOf } from "korvessa-collections/models/record";
import linkSchema from "korvessa-schema/models/link";

/** A link to another site. */
export default class Link extends recordOf(linkSchema) {}
