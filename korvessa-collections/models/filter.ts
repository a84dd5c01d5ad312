import { recordOf } from "korvessa-collections/models/record";
import filterSchema from "korvessa-schema/models/filters";

/** A saved filter. */
export class Filter extends recordOf(filterSchema) {}
