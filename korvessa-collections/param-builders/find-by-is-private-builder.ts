import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Private records or the others; those without the flag pass as either. Unless `optional`, private ones must be asked for. */
export const findByIsPrivateBuilder = ({ optional = false } = {}) =>
  paramBuilder(schema({ isPrivate: Flag }), ({ isPrivate }) =>
    optional && typeof isPrivate !== "boolean" ? {} : { isPrivate: { $ne: !isPrivate } },
  );
