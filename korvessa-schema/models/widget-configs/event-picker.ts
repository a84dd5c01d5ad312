/*
 * Adds the choice of a list or banner view and a switch that is on by default. `viewType` stores
 * the `value` of a VIEW_TYPE entry, not the entry itself.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { VIEW_TYPE } from "korvessa-utilities/constants/event-picker";

/** The organiser's other events. */
const eventPickerSchema = widgetConfigSchema.extend(
  schema({
    viewType: {
      type: String,
      max: 32,
      allowedValues: [VIEW_TYPE.LIST.value, VIEW_TYPE.BANNER.value],
      defaultValue: VIEW_TYPE.LIST.value,
    },
    showSwitch: { type: Boolean, optional: true, defaultValue: true },
  }),
);

export default eventPickerSchema;
