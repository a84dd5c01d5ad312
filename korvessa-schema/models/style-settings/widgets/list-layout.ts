/*
 * Style settings with one property, which phones may have differently.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";

export const StyleSchema = stylesWith(["buttonBackgroundColor"]);

export default createStyleSettingsSchema(StyleSchema);
