import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { hasMany } from "korvessa-schema/utils/associations";
import { WIDGET_MODES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

/** A widget that holds others, in the order of `childrenIds`. */
const groupSchema = widgetConfigSchema
  .extend(
    schema({
      name: { type: String, optional: true },
      stylesheet: { type: String, optional: true },
      /** How many content widgets the group holds. Its collection keeps the number. */
      contentCount: { type: Number, optional: true, defaultValue: 0 },
      stackColumns: { type: Boolean, optional: true, defaultValue: true },
      /** Who may see what the group holds. */
      _mode: {
        type: String,
        optional: true,
        allowedValues: valuesOf(WIDGET_MODES),
        defaultValue: WIDGET_MODES.DEFAULT,
      },
    }),
  )
  .extend(hasMany("roles", { optional: true }))
  .extend(hasMany("children", { optional: true, idField: "childrenIds", inverse: "parent" }));

export default groupSchema;
