/*
 * Extends the common widget configuration with a layout, a size and a back button mode. All three
 * are optional and have defaults, so an insert that names none is stored as left, regular and
 * without that mode. Layout and size accept only values from their tables of constants.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { valuesOf } from "korvessa-utilities/constants/table";
import { PAGE_HEADER_LAYOUTS, PAGE_HEADER_SIZES } from "korvessa-utilities/constants/widgets";

/** The title of a page. */
const pageHeaderSchema = widgetConfigSchema.extend(
  schema({
    layout: {
      type: String,
      optional: true,
      allowedValues: valuesOf(PAGE_HEADER_LAYOUTS),
      defaultValue: PAGE_HEADER_LAYOUTS.LEFT,
    },
    size: {
      type: String,
      optional: true,
      allowedValues: valuesOf(PAGE_HEADER_SIZES),
      defaultValue: PAGE_HEADER_SIZES.REGULAR,
    },
    isBackButtonMode: { type: Boolean, optional: true, defaultValue: false },
  }),
);

export default pageHeaderSchema;
