/*
 * Style settings with no style property at all, and none apart for phones.
 */
import { createSharedStylesSchema, stylesWith } from "korvessa-schema/models/style-setting";

export const StyleSchema = stylesWith([]);

export default createSharedStylesSchema(StyleSchema);
