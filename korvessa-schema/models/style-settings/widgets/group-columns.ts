/*
 * The predefined `GROUP` set decides which style properties are kept, for phones as well as in
 * general.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { STYLE_PROPERTIES_PREDEFINED } from "korvessa-utilities/constants/style-setting-properties";

export const StyleSchema = stylesWith(STYLE_PROPERTIES_PREDEFINED.GROUP);

export default createStyleSettingsSchema(StyleSchema);
