/*
 * Marks the images whose ids a widget carries as taken by that widget, within the widget's own
 * community, with a single update for all of them.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const IMAGE_FIELDS = ["imageIds", "imageId", "heroImageId", "backgroundImageId", "venueImageId"];

/** Images say which widget has taken them. */
export function updateRelatedImage(widget: Document): void {
  const { _id: widgetConfigId, communityId } = widget;
  const ids = IMAGE_FIELDS.flatMap((field) => widget[field] ?? []);
  if (ids.length === 0) return;
  const images = getCollection(COLLECTIONS_NAMES.IMAGES);
  const used = { _id: { $in: ids }, communityId };
  // One image not yet marked is enough to write to all; when none is left, saving the widget again
  // costs no write.
  if (images.table.find({ selector: { ...used, isFromWidget: { $ne: true } }, limit: 1 }).length === 0)
    return;
  const $set = { isFromWidget: true, widgetConfigId };
  images.update(used, { $set }, { multi: true, noHooks: true, communityId });
}
