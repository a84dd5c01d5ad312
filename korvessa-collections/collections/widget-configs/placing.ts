import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { type CopiedIds, copyNavLinks } from "korvessa-collections/collections/widget-configs/copy";
import { findWidgetInPage } from "korvessa-collections/collections/widget-configs/find-in-page";
import { childrenIdsOf, findWidget, widgets } from "korvessa-collections/collections/widget-configs/tree";
import type Page from "korvessa-collections/models/page";
import { Blueprints } from "korvessa-collections/obj-factories/widget-configs/blueprints";
import { _console } from "korvessa-utilities/common/console";
import { timed } from "korvessa-utilities/common/timed";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { pickBy } from "korvessa-vendor/lodash";

type NewWidget = Readonly<{ widgetType: string; _id?: string; [field: string]: unknown }>;

/** A page has room for one board. */
function requireRoomFor({ widgetType }: NewWidget, pageId: unknown): void {
  if (widgetType !== WIDGETS.MESSAGES_LIST || typeof pageId !== "string") return;
  if (findWidgetInPage(getCollection(COLLECTIONS_NAMES.PAGES).findOne(pageId), widgetType))
    throw new MethodError(NOT_ALLOWED_ERROR, "Only one message list widget is allowed per page");
}

/** Puts a new widget into a group: before another one that is there, or last. Answers its id. */
export function addToGroup({
  widgetGroup,
  widgetConfig,
  nextWidgetConfigId,
}: Readonly<{
  widgetGroup: Readonly<{ _id: string }>;
  widgetConfig: NewWidget;
  nextWidgetConfigId?: string | undefined;
}>): string {
  return atomic(() => {
    // Others may have changed the group since the caller read it.
    const group = findWidget({ _id: widgetGroup._id });
    if (!group) throw new MethodError(NOT_FOUND_ERROR, `There is no group "${widgetGroup._id}"`);
    requireRoomFor(widgetConfig, group["pageId"]);
    const { _id = newDocumentId(COLLECTIONS_NAMES.WIDGET_CONFIGS) } = widgetConfig;
    const ids = childrenIdsOf(group);
    const next = nextWidgetConfigId === undefined ? -1 : ids.indexOf(nextWidgetConfigId);
    const children = ids
      .map((id): Fields => ({ _id: id }))
      .toSpliced(next < 0 ? ids.length : next, 0, { ...widgetConfig, _id });
    widgets().update({ _id: group._id }, { $set: { children } }, { communityId: group["communityId"] });
    return _id;
  });
}

/** Puts a new widget before the one of another type on a page, or at the end of the page's first group. */
export function addToPage({
  page,
  widgetType,
  beforeWidgetType,
  options = {},
}: Readonly<{
  page: Page;
  widgetType: string;
  beforeWidgetType?: string;
  options?: Readonly<Fields>;
}>): void {
  const { _id: pageId, communityId } = page;
  const next = beforeWidgetType
    ? widgets().findOne({ communityId, pageId, widgetType: beforeWidgetType })
    : undefined;
  const widgetGroup = next?.getParent() ?? page.contentWidgetConfig()?.getChildren()[0];
  if (!widgetGroup) throw new MethodError(NOT_FOUND_ERROR, `Page "${pageId}" has no group for widgets`);
  addToGroup({ widgetGroup, widgetConfig: { widgetType, ...options }, nextWidgetConfigId: next?._id });
}

type Place = Readonly<{ communityId?: string; pageId?: string; parentId?: string }>;

/**
 * Puts a ready-made group of widgets at the end of a group: one of the system's, or one made after a stored widget.
 * Answers its id, or nothing when there is no such blueprint.
 */
export function insertFromBlueprint(
  blueprintId: string,
  { communityId, pageId, parentId }: Place = {},
  factoryOptions: Readonly<Fields> = {},
): string | undefined {
  const place = pickBy({ communityId, pageId, parentId });
  const ids: CopiedIds = new Map();
  const build = timed(`insertFromBlueprint (Factory) - {id: '${blueprintId}'}`, () =>
    Object.hasOwn(Blueprints, blueprintId)
      ? Blueprints[blueprintId]?.build({}, { ...factoryOptions, scope: place })
      : widgets().findOne(blueprintId)?.buildFromBlueprint(ids),
  );
  const store = timed(`insertFromBlueprint (Mongo) - {id: '${blueprintId}'}`, (widget: Fields) =>
    atomic(() => {
      const id = widgets().insert({ ...widget, ...place });
      copyNavLinks(ids, communityId ?? widget["communityId"]);
      if (parentId) widgets().update({ _id: parentId }, { $push: { childrenIds: id } }, { communityId });
      return id;
    }),
  );
  const widget = build();
  return widget && store(widget);
}

/** Copies a widget with all that it holds. Answers the copy's id, or nothing when there is no such widget. */
export function duplicate(id: string, place: Place = {}): string | undefined {
  const ids: CopiedIds = new Map();
  const widget = widgets().findOne(id);
  if (!widget) return undefined;
  _console.warn("Widget Duplicate Call", new Error("duplicated from here").stack);
  return atomic(() => {
    const copy = widgets().insert({ ...widget.duplicate(ids), ...place });
    copyNavLinks(ids, place.communityId ?? widget.communityId);
    return copy;
  });
}
