import { mix } from "korvessa-collections/helpers/mix";
import { duplicable } from "korvessa-collections/models/mixins/duplicable";
import { recordOf } from "korvessa-collections/models/record";
import imageSchema from "korvessa-schema/models/image";

/** A picture and what is known about it. */
export default class Image extends mix(recordOf(imageSchema), duplicable) {}
