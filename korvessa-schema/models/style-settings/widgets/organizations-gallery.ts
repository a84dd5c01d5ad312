/*
 * Style settings for a box with a border and two sets of font properties, plain and `subheading`,
 * neither with a weight.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...BOX,
  "alignment",
  "borderColor",
  "borderWidth",
  "borderStyle",
  "fontFamily",
  "fontColor",
  "fontSize",
  "subheadingFontFamily",
  "subheadingFontColor",
  "subheadingFontSize",
]);

export default createStyleSettingsSchema(StyleSchema);
