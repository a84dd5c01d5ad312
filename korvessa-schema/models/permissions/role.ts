import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { hasOne } from "korvessa-schema/utils/associations";
import { requiredWhenUnset } from "korvessa-schema/utils/custom";

/** A role that permissions name: one of the vocabulary's, or that of all that carries a label. */
const roleSchema = schema({ name: { type: String, ...requiredWhenUnset("labelId") } }, "everyone")
  .extend(hasOne("label", { optional: true }))
  .extend(communityOwned());

export type PermissionRole = DocumentOf<typeof roleSchema>;

export default roleSchema;
