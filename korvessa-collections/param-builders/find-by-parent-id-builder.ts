import { schema } from "korvessa-platform/schema/schema";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records of this parent; those without any when the terms say null. */
export const findByParentIdBuilder: ParamBuilder<{ parentId?: string | null | undefined }> = paramBuilder(
  schema({ parentId: OptionalId }),
  ({ parentId }) => (parentId === undefined ? {} : { parentId }),
);

export default findByParentIdBuilder;
