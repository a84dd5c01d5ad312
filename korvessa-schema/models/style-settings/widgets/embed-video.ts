/*
 * Style settings with separate values for phones; of the sizes `contentMaxWidth` is left out,
 * hence no `BOX` here.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BACKGROUND, MARGINS, PADDINGS } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([
  "widgetWidth",
  "contentWidth",
  ...BACKGROUND,
  ...PADDINGS,
  ...MARGINS,
]);

export default createStyleSettingsSchema(StyleSchema);
