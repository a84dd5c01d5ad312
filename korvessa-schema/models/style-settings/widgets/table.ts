import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BACKGROUND, MARGINS, PADDINGS, SIZES } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...SIZES,
  ...BACKGROUND,
  ...PADDINGS,
  ...MARGINS,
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
