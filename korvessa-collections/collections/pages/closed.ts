import type { Source } from "korvessa-collections/collections/permissions/subject";
import type Page from "korvessa-collections/models/page";
import type WidgetConfig from "korvessa-collections/models/widget-config";
import { getCollection } from "korvessa-platform/collection/registry";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, WIDGET_MODES } from "korvessa-utilities/constants/permissions";
import WIDGETS from "korvessa-utilities/constants/widgets";

const { PAGES, PERMISSIONS } = COLLECTIONS_NAMES;

/** Whether somebody may open a page; nobody is a visitor. */
export const mayOpen = (page: Page, source?: Source): boolean =>
  getCollection(PERMISSIONS).can({
    communityId: page.communityId,
    source,
    action: CRUD.READ,
    target: page,
  });

/** Whether somebody has said who may see what a row of columns holds. Sections of the page itself are for everybody. */
export const isGuarded = (widget: WidgetConfig): boolean =>
  widget.widgetType === WIDGETS.GROUP_COLUMNS &&
  (memberOf(widget, "_mode") ?? WIDGET_MODES.DEFAULT) !== WIDGET_MODES.DEFAULT;

/** Whether somebody may see what a widget holds. */
export const mayLookInto = (widget: WidgetConfig, source?: Source): boolean =>
  !isGuarded(widget) ||
  getCollection(PERMISSIONS).can({
    communityId: widget.communityId,
    source,
    action: CRUD.READ,
    target: widget,
    options: { group: GROUPS.WIDGETS },
  });

/** Whether a widget stands where any visitor may look. */
export function isForVisitors(widget: WidgetConfig): boolean {
  const page = getCollection(PAGES).findOne(widget.pageId);
  if (page && !mayOpen(page)) return false;
  const parent = widget.getParent();
  return !parent || (mayLookInto(parent) && isForVisitors(parent));
}
