import type Page from "korvessa-collections/models/page";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whether the page's content has a widget of this type, at whatever depth. */
export function findWidgetInPage(
  page: Pick<Page, "contentId" | "communityId"> | null | undefined,
  widgetType: string,
): boolean {
  if (!page?.contentId) return false;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS)
    .find({ communityId: page.communityId }, { fields: { childrenIds: 1, widgetType: 1 } })
    .fetch();
  const byId = new Map(widgets.map((widget) => [widget._id, widget]));
  // A set goes on to what is added on the way, and meets everything once.
  const ids = new Set([page.contentId]);
  for (const id of ids) {
    const widget = byId.get(id);
    if (widget?.widgetType === widgetType) return true;
    for (const childId of widget?.childrenIds ?? []) ids.add(childId);
  }
  return false;
}
