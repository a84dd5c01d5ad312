import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { WidgetFriendlyNames } from "korvessa-utilities/constants/widget-friendly-names";
import WIDGETS, {
  WIDGET_NAME_TO_ATTRIBUTE_MAP,
  WIDGET_NAME_TRUNCATE_LENGTH,
} from "korvessa-utilities/constants/widgets";
import { truncate } from "korvessa-vendor/lodash";

/** As much as a stored name may have. */
const MAX_LENGTH = 100;

/** A write may carry the image, or only what changes of it. */
function fileNameOf({ image, imageId }: Fields): string | undefined {
  const id = textOf(image, "_id") ?? imageId;
  const stored = () =>
    typeof id === "string" ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(id)?.filename : undefined;
  return textOf(image, "filename") ?? stored();
}

/** What the page editor calls a widget, unless somebody has named it: its text, its file, or its kind. */
export function getWidgetName(widget: Readonly<Fields>): { widgetName?: string } {
  const { widgetType, widgetName, hasCustomWidgetName } = widget;
  if (typeof widgetType !== "string" || (widgetName && hasCustomWidgetName)) return {};
  const friendlyName = WidgetFriendlyNames[widgetType];
  const fileName = widgetType === WIDGETS.IMAGE ? fileNameOf(widget) : undefined;
  if (fileName) return { widgetName: truncate(`${friendlyName} - ${fileName}`, { length: MAX_LENGTH }) };
  const field = WIDGET_NAME_TO_ATTRIBUTE_MAP[widgetType];
  const text = field && stripHtmlSimple(textOf(widget, field)).trim();
  if (text) return { widgetName: truncate(text, { length: WIDGET_NAME_TRUNCATE_LENGTH, separator: " " }) };
  return friendlyName ? { widgetName: friendlyName } : {};
}
