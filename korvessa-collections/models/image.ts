import { recordOf } from "korvessa-collections/models/record";
import imageSchema from "korvessa-schema/models/image";

/** A picture and what is known about it. */
export default class Image extends recordOf(imageSchema) {}
