import { createStyleSettingsSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { schema } from "korvessa-platform/schema/schema";
import { ThemeSchema } from "korvessa-schema/types/theme-attributes";
import { STYLE_PROPERTIES_PREDEFINED } from "korvessa-utilities/constants/style-setting-properties";

export const StyleSchema = stylesWith(STYLE_PROPERTIES_PREDEFINED.GLOBAL);

/** The style that a whole community shares, with its changes to the preset theme. */
const globalStyleSettingSchema = createStyleSettingsSchema(StyleSchema).extend(
  schema({ theme: { type: ThemeSchema, optional: true } }),
);

export default globalStyleSettingSchema;
