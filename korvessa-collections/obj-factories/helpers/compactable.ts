import { defineFactory } from "korvessa-utilities/common/factories";
import { omitBy } from "korvessa-vendor/lodash";

/** Leaves out the fields that came out without a value. */
const compactable = defineFactory().after((document) => omitBy(document, (value) => value === undefined));

export default compactable;
