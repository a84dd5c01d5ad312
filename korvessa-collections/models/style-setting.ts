import { collectedRecordOf } from "korvessa-collections/models/record";
import styleSettingSchema from "korvessa-schema/models/style-setting";

/** How a widget looks, or a whole community. */
export default class StyleSetting extends collectedRecordOf(styleSettingSchema) {}
