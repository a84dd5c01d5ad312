/*
 * Style settings with margins but no paddings; the height is a property that `BOX` does not have.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BACKGROUND, MARGINS } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith(["contentMaxWidth", ...BACKGROUND, ...MARGINS, "separatorHeight"]);

export default createStyleSettingsSchema(StyleSchema);
