import { mix } from "korvessa-collections/helpers/mix";
import { duplicable } from "korvessa-collections/models/mixins/duplicable";
import { collectedRecordOf } from "korvessa-collections/models/record";
import styleSettingSchema from "korvessa-schema/models/style-setting";

/** How a widget looks, or a whole community. */
export default class StyleSetting extends mix(collectedRecordOf(styleSettingSchema), duplicable) {
  /** Whether somebody has changed it since it was made. */
  isModified(): boolean {
    return this.createdAt?.getTime() !== this.updatedAt?.getTime();
  }
}
