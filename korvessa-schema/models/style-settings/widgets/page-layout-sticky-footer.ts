/*
 * The properties of a page's frame, which include paddings but no margins.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { PAGE_FRAME } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith(PAGE_FRAME);

export default createStyleSettingsSchema(StyleSchema);
