/*
 * Style settings for a box, text and headings. The heading properties are named singly because
 * `HEADING` would add `headingFontWeight`.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...BOX,
  "alignment",
  "fontSize",
  "fontFamily",
  "fontColor",
  "lineHeight",
  "headingFontSize",
  "headingFontFamily",
  "headingFontColor",
  "headingLineHeight",
]);

export default createStyleSettingsSchema(StyleSchema);
