/*
 * Leaves out locations whose `isManaged` is false; those without the field stay.
 */
import type { ParamBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const excludeUnmanagedBuilder: ParamBuilder = () => ({ isManaged: { $ne: false } });
