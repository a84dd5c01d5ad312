/*
 * Narrows to records visible on their container when the flag is true; false sets no condition, so
 * it does not ask for hidden ones.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findVisibleOnContainerSchema = schema({ visibleOnContainer: Flag });

export const findVisibleOnContainerBuilder = paramBuilder(
  findVisibleOnContainerSchema,
  ({ visibleOnContainer }) => (visibleOnContainer ? { visibleOnContainer } : {}),
);
