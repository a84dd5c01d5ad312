/*
 * Style settings that take only the colour from the background group, which is why the other
 * groups are spread singly.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { MARGINS, PADDINGS, SIZES } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...SIZES,
  ...PADDINGS,
  ...MARGINS,
  "backgroundColor",
  "minHeight",
  "borderColor",
  "borderStyle",
  "borderWidth",
]);

export default createStyleSettingsSchema(StyleSchema);
