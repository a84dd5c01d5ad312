import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { STYLE_PROPERTIES_PREDEFINED } from "korvessa-utilities/constants/style-setting-properties";

/** A heading, with the buttons for what can be done on the page. */
export const StyleSchema = stylesWith([
  ...STYLE_PROPERTIES_PREDEFINED.TEXT,
  ...STYLE_PROPERTIES_PREDEFINED.BUTTON,
  "borderRadius",
  "portraitShape",
]);

export default createStyleSettingsSchema(StyleSchema);
