/*
 * Searches a page's widget tree level by level from its content widget, with one query for each
 * level, and stops at the first level that holds the type.
 */
import { childrenIdsOf, widgets } from "korvessa-collections/collections/widget-configs/tree";

/** Whether a widget of this type stands anywhere in a page's content. */
export function findWidgetInPage(
  page: Readonly<{ contentId?: string | undefined }> | undefined,
  widgetType: string,
): boolean {
  const seen = new Set<string>();
  let ids: readonly string[] = page?.contentId ? [page.contentId] : [];
  while (ids.length > 0) {
    for (const id of ids) seen.add(id);
    const level = widgets().table.find({
      selector: { _id: { $in: ids } },
      fields: { widgetType: 1, childrenIds: 1 },
    });
    if (level.some((widget) => widget["widgetType"] === widgetType)) return true;
    // Dropping ids already seen keeps a cycle in `childrenIds` from looping forever.
    ids = level.flatMap(childrenIdsOf).filter((id) => !seen.has(id));
  }
  return false;
}
