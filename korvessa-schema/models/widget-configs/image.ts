/*
 * Adds an optional route, alternative text and new-tab flag to the common settings and ties in one
 * image by association. The image is optional too, so these fields accept a widget without one.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import route from "korvessa-schema/types/route";
import { hasOne } from "korvessa-schema/utils/associations";

/** One image, which may be a link. */
const imageSchema = widgetConfigSchema
  .extend(
    schema({
      route: { type: route, optional: true },
      imageAltText: { type: String, optional: true },
      targetBlank: { type: Boolean, optional: true },
    }),
  )
  .extend(hasOne("image", { optional: true }));

export default imageSchema;
