/*
 * Style settings for the full box, with the picture's own measures and a border; phones may have
 * other values.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...BOX,
  "alignment",
  "imageWidth",
  "imageHeight",
  "minHeight",
  "borderColor",
  "borderStyle",
  "borderWidth",
  "borderRadius",
]);

export default createStyleSettingsSchema(StyleSchema);
