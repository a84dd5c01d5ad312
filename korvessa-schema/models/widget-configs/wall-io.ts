/*
 * Extends the common widget configuration with the fields of a wall. Those fields are also
 * exported alone, and the document type is derived from the extended schema, so it follows their
 * changes.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";

/** Says how an outside service shows a wall of posts. */
export const WallIoSchema = schema({
  wallUrl: text,
  wallName: text,
  theme: text,
  notScrollable: flag,
  autoScroll: flag,
  noBackground: flag,
  hideHeader: flag,
  videoAutoPlay: flag,
});

const wallIoSchema = widgetConfigSchema.extend(WallIoSchema);

export type WallIoWidgetConfig = DocumentOf<typeof wallIoSchema>;

export default wallIoSchema;
