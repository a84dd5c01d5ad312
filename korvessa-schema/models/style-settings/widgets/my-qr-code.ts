/*
 * The predefined `MY_QR_CODE` set, with one `styles` for all devices and no `mobileStyles`.
 */
import { createSharedStylesSchema, stylesWith } from "korvessa-schema/models/style-setting";
import { STYLE_PROPERTIES_PREDEFINED } from "korvessa-utilities/constants/style-setting-properties";

export const StyleSchema = stylesWith(STYLE_PROPERTIES_PREDEFINED.MY_QR_CODE);

export default createSharedStylesSchema(StyleSchema);
