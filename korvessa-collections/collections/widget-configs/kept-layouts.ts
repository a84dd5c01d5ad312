import type { Document } from "korvessa-platform/documents/types";
import { findWidget, widgets } from "korvessa-collections/collections/widget-configs/tree";
import WIDGETS, { LAYOUT_KIND } from "korvessa-utilities/constants/widgets";

const ROOT_LAYOUTS: readonly unknown[] = [WIDGETS.LAYOUTS, ...LAYOUT_KIND];

/**
 * Those of the widgets that may be removed. Pages need their layouts: one that stands among others stays, and so
 * does the last one of its type in a community.
 */
export function withoutKeptLayouts(found: readonly Document[]): Document[] {
  const leaving = new Set(found.map(({ _id }) => _id));
  for (const { _id, widgetType, communityId, parentId } of found) {
    if (!ROOT_LAYOUTS.includes(widgetType)) continue;
    const others = { communityId, widgetType, _id: { $nin: [...leaving] } };
    const hasParent = Boolean(parentId && findWidget({ _id: parentId }));
    if (hasParent || widgets().table.count({ selector: others }) === 0) leaving.delete(_id);
  }
  return found.filter(({ _id }) => leaving.has(_id));
}
