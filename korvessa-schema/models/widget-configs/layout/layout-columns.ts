import groupSchema from "korvessa-schema/models/widget-configs/group";

/** A section of a page layout. The layout refers to it, and several pages may share it, so it has no parent. */
const layoutColumnsSchema = groupSchema.omit("parentId", "parent");

export default layoutColumnsSchema;
