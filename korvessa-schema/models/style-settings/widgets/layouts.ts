/*
 * Keeps no style property, though `mobileStyles` is a field here too.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";

export const StyleSchema = stylesWith([]);

export default createStyleSettingsSchema(StyleSchema);
