import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { childrenIdsOf, findWidget, widgets } from "korvessa-collections/collections/widget-configs/tree";
import WIDGETS, { WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";
import { pick, sumBy } from "korvessa-vendor/lodash";

/** A group counts its widgets, a row of groups those in all of its columns. */
function countContent(widget: Document): number | undefined {
  const ids = childrenIdsOf(widget);
  if (widget["widgetType"] === WIDGETS.GROUP) return ids.length;
  if (!WIDGET_COLUMNS_KIND.includes(String(widget["widgetType"]))) return undefined;
  return sumBy(
    widgets().table.find({ selector: { _id: { $in: ids } } }),
    (column) => childrenIdsOf(column).length,
  );
}

/** Stores how many widgets a group holds, and the row of which it is a column. */
export function updateContentCount({ widgetType }: Fields, id: string): void {
  const isCounted = widgetType === WIDGETS.GROUP || WIDGET_COLUMNS_KIND.includes(String(widgetType));
  const widget = isCounted ? findWidget({ _id: id }) : undefined;
  if (!widget) return;
  const { communityId, parentId } = widget;
  const contentCount = countContent(widget);
  if (contentCount !== undefined && contentCount !== widget["contentCount"]) {
    // Counting is no edit: a sample stays one.
    const $set = { contentCount, ...pick(widget, "isSample") };
    widgets().update({ _id: id }, { $set }, { skipHooks: true, communityId });
  }
  const parent = widgetType === WIDGETS.GROUP && parentId ? findWidget({ _id: parentId }) : undefined;
  if (parent && parent["widgetType"] !== WIDGETS.GROUP) updateContentCount(parent, parent._id);
}
