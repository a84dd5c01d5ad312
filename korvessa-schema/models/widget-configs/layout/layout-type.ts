/*
 * Extends the group-like layout with a sidebar position and the ids of four sections: header,
 * sidebar, footer and sticky footer. Each is optional, so a frame names just the sections it has.
 */
import layoutSchema from "korvessa-schema/models/widget-configs/layout/layout";
import { schema } from "korvessa-platform/schema/schema";
import SIDEBAR_POSITIONS from "korvessa-utilities/constants/sidebar-positions";
import { valuesOf } from "korvessa-utilities/constants/table";

const section = { type: String, optional: true } as const;

/** The frame of a page: which sections stand around its content. */
const layoutTypeSchema = layoutSchema.extend(
  schema({
    sidebarPosition: { type: String, optional: true, allowedValues: valuesOf(SIDEBAR_POSITIONS) },
    headerId: section,
    sidebarId: section,
    footerId: section,
    stickyFooterId: section,
  }),
);

export default layoutTypeSchema;
