/*
 * Describes a gallery of downloadable files: one list layout for the whole widget and an `items`
 * array of documents. An item starts from its own id, graphic and call-to-action fields, then
 * takes in the file, the heading and text, and the icon. The file's `url` is relaxed to optional
 * on the way, so an item can be stored before it has an address.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { ListItemIconSchema } from "korvessa-schema/models/widget-configs/common/list/icon";
import { listLayoutSchema } from "korvessa-schema/models/widget-configs/common/list/layout";
import { TextAndHeading } from "korvessa-schema/models/widget-configs/feature";
import { change, schema } from "korvessa-platform/schema/schema";
import { fileSchema } from "korvessa-schema/types/file";
import { text } from "korvessa-schema/types/optional";
import { randomId } from "korvessa-schema/utils/custom";
import { CTA_TYPES, GRAPHIC_TYPES } from "korvessa-utilities/constants/widgets";

/** A file to download, shown by a preview or an icon. */
export const DocumentsGalleryItemSchema = schema({
  _id: randomId(),
  graphicType: {
    ...text,
    allowedValues: [GRAPHIC_TYPES.THUMBNAIL_PREVIEW, GRAPHIC_TYPES.ICON],
    defaultValue: GRAPHIC_TYPES.THUMBNAIL_PREVIEW,
  },
  ctaType: { ...text, defaultValue: CTA_TYPES.NONE },
  ctaText: { ...text, defaultValue: "Download File" },
})
  .extend(change(fileSchema, { url: { optional: true } }))
  .extend(TextAndHeading)
  .extend(ListItemIconSchema);

export const DocumentsGallerySchema = widgetConfigSchema.extend(listLayoutSchema).extend(
  schema({
    items: { type: Array, optional: true },
    "items.$": { type: DocumentsGalleryItemSchema, optional: true },
  }),
);
