/*
 * Style settings for a box with plain text, headings and links.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX, HEADING, LINK } from "korvessa-schema/models/style-settings/properties";
import { hasOne } from "korvessa-schema/utils/associations";

export const StyleSchema = stylesWith([
  ...BOX,
  "alignment",
  "fontSize",
  "fontFamily",
  "fontColor",
  "lineHeight",
  "fontWeight",
  ...HEADING,
  ...LINK,
]);

/**
 * This association stands on the setting itself, apart from the style property of the same name
 * inside `styles`.
 */
export default createStyleSettingsSchema(StyleSchema).extend(hasOne("backgroundImage", { optional: true }));
