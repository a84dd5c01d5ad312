/*
 * Style settings whose fonts are those of headings and links; plain `fontSize` and its like are
 * dropped.
 */
import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { BOX, HEADING, LINK } from "korvessa-schema/models/style-settings/properties";

export const StyleSchema = stylesWith([...BOX, ...HEADING, "minHeight", "alignment", ...LINK]);

export default createStyleSettingsSchema(StyleSchema);
