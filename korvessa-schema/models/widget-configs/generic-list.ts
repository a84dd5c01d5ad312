/*
 * Joins the common settings, the shared list layout and an `items` array into a general-purpose
 * list. Each item merges four shared field sets onto its own id and graphic type, so a change to
 * one of those sets reaches this list as well.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { ListItemIconSchema } from "korvessa-schema/models/widget-configs/common/list/icon";
import { ListItemImageSchema } from "korvessa-schema/models/widget-configs/common/list/image";
import { listLayoutSchema } from "korvessa-schema/models/widget-configs/common/list/layout";
import { CtaButton, TextAndHeading } from "korvessa-schema/models/widget-configs/feature";
import { schema } from "korvessa-platform/schema/schema";
import { randomId } from "korvessa-schema/utils/custom";
import { valuesOf } from "korvessa-utilities/constants/table";
import { GRAPHIC_TYPES } from "korvessa-utilities/constants/widgets";

/**
 * Image and icon fields are both present whatever `graphicType` says, and nothing here ties them
 * to it: an item switched to an icon may still carry its `imageUrl`.
 */
export const ListItemSchema = schema({
  _id: randomId(),
  graphicType: {
    type: String,
    optional: true,
    allowedValues: valuesOf(GRAPHIC_TYPES),
    defaultValue: GRAPHIC_TYPES.ICON,
  },
  /** The graphic leads where the call to action does. */
  ctaWrapGraphic: { type: Boolean, optional: true },
})
  .extend(TextAndHeading)
  .extend(CtaButton)
  .extend(ListItemImageSchema)
  .extend(ListItemIconSchema);

/** Items with a graphic, a heading, a text and a call to action. */
const genericListSchema = widgetConfigSchema.extend(listLayoutSchema).extend(
  schema({
    items: { type: Array, optional: true },
    "items.$": { type: ListItemSchema, optional: true },
  }),
);

export default genericListSchema;
