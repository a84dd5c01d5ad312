import type { Selector } from "korvessa-platform/documents/types";
import { WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS, type PermissionGroup, WIDGET_MODES } from "korvessa-utilities/constants/permissions";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { exists } from "korvessa-vendor/lodash";
import { readableByRoles } from "./permitted";
import type { Condition } from "./rules";
import { SharedAnswer } from "./shared-answer";
import { textsOf, type Viewer } from "./viewer";

/*
 * A page can be closed to visitors or to some members, and so can a row of columns on a page. What is written there stays
 * on the server. Of what it is made everybody knows: other screens look for its parts.
 */

const { PAGES, WIDGET_CONFIGS } = COLLECTIONS_NAMES;

/** Where a widget stands, how it looks, and of which field of a record it tells. */
export const PLACE_OF_WIDGET = [
  "communityId",
  "pageId",
  "parentId",
  "childrenIds",
  "widgetType",
  "photoType",
  "tagName",
  "styleSettingId",
  "onlyForDevice",
  "_mode",
  "rolesIds",
  "attributeId",
  "displayTitle",
  "displayAsButton",
  "createdAt",
  "updatedAt",
];

const inside = (ids: readonly string[]): string[] => ids.flatMap((id) => WidgetUtils.getChildrenTreeIds(id));

/** What neither somebody's roles nor visitors may see: whoever has just signed in still has the form before them. */
function closedTo({ communityId, userId }: Viewer, group?: PermissionGroup): Selector | undefined {
  if (!communityId) return undefined;
  const open = [userId, null].map((id) => readableByRoles({ communityId, userId: id, group })).filter(exists);
  if (open.some((selector) => Object.keys(selector).length === 0)) return undefined;
  return open.length > 0 ? { $nor: open } : {};
}

export const closedPages: Condition = (viewer) => closedTo(viewer);

const GUARDED = { widgetType: WIDGETS.GROUP_COLUMNS, _mode: { $nin: [null, WIDGET_MODES.DEFAULT] } };

type Closed = Readonly<{ communityId: string; pages: Selector | undefined; rows: Selector | undefined }>;

const widgetsIn = new SharedAnswer(({ communityId, pages, rows }: Closed): readonly Selector[] => {
  const pagesIds = pages ? textsOf(PAGES, { communityId, ...pages }, "_id") : [];
  // The head and foot that a page has of its own stand also around the words that it is closed.
  const frames = inside(
    textsOf(PAGES, { _id: { $in: pagesIds } }, "customLayoutSections.customLayoutSectionId"),
  );
  const ids = rows ? inside(textsOf(WIDGET_CONFIGS, { communityId, ...GUARDED, ...rows }, "_id")) : [];
  return [
    ...(pagesIds.length > 0 ? [{ pageId: { $in: pagesIds }, _id: { $nin: frames } }] : []),
    ...(ids.length > 0 ? [{ _id: { $in: ids } }] : []),
  ];
});

export const closedWidgets: Condition = (viewer) => {
  const { communityId } = viewer;
  if (!communityId) return undefined;
  const closed = { pages: closedTo(viewer), rows: closedTo(viewer, GROUPS.WIDGETS) };
  const $or = widgetsIn.of({ communityId, ...closed });
  return $or.length > 0 ? { $or } : undefined;
};
