import groupSchema from "korvessa-schema/models/widget-configs/group";
import type { DocumentOf } from "korvessa-platform/schema/schema";

/** A section of a page layout. The layout refers to it, and several pages may share it, so it has no parent. */
const layoutColumnsSchema = groupSchema.omit("parentId", "parent");

export type LayoutSectionWidgetConfig = DocumentOf<typeof layoutColumnsSchema>;

export default layoutColumnsSchema;
