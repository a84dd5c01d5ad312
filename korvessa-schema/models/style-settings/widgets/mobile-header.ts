/*
 * Style settings without any of the sizes; the font properties come twice, plain and with the
 * prefix `menu`, so both can differ.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BACKGROUND, MARGINS, PADDINGS } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...BACKGROUND,
  ...PADDINGS,
  ...MARGINS,
  "menuBackgroundColor",
  "fontColor",
  "fontFamily",
  "fontSize",
  "fontWeight",
  "menuFontColor",
  "menuFontFamily",
  "menuFontSize",
  "menuFontWeight",
]);

export default createStyleSettingsSchema(StyleSchema);
