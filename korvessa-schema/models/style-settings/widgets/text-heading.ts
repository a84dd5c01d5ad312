import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import {
  BACKGROUND,
  HEADING,
  LINK,
  MARGINS,
  PADDINGS,
  SIZES,
} from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  ...SIZES,
  ...BACKGROUND,
  ...PADDINGS,
  ...MARGINS,
  ...HEADING,
  "minHeight",
  "alignment",
  ...LINK,
]);

export default createStyleSettingsSchema(StyleSchema);
