/*
 * Style settings for a box with a border and plain text; neither a font weight nor a border radius
 * is kept.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...BOX,
  "borderStyle",
  "borderWidth",
  "borderColor",
  "alignment",
  "fontSize",
  "fontFamily",
  "fontColor",
  "lineHeight",
]);

export default createStyleSettingsSchema(StyleSchema);
