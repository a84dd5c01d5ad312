import { randomId } from "korvessa-platform/random";
import compactable from "korvessa-collections/obj-factories/helpers/compactable";
import scopeable from "korvessa-collections/obj-factories/helpers/scopeable";
import { defineFactory } from "korvessa-utilities/common/factories";
import { omit } from "korvessa-vendor/lodash";

/** Makes an attribute of the option that has its name. */
export const same = <Value>(value: Value): Value => value;

/** What is stored: it has an id before it is, so that others can refer to it. A scope with `tree` wants none. */
const entity = defineFactory(scopeable, compactable)
  .option("_id", () => randomId())
  .attr("_id", ["_id"], same)
  .after((document, { tree }) => (tree === true ? omit(document, "_id") : document));

export default entity;
