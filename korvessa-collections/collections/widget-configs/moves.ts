import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import {
  addToRootDependencies,
  forgetInRoot,
} from "korvessa-collections/collections/widget-configs/root-dependencies";
import { findRoot, findWidget, widgets } from "korvessa-collections/collections/widget-configs/tree";
import { WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";

/** A widget that is being put elsewhere, and the root of the tree that it leaves. */
export type Move = Readonly<{ widget: Document; root: Document | undefined }>;

/** The widgets that a write takes to another group or page. A group cannot go into itself. */
export function movesBy($set: Fields, found: readonly Document[]): Move[] {
  const { parentId, pageId } = $set;
  const isElsewhere = (widget: Document): boolean =>
    (parentId !== undefined && parentId !== widget["parentId"]) ||
    (pageId !== undefined && pageId !== widget["pageId"]);
  return found.filter(isElsewhere).map((widget) => {
    if (typeof parentId === "string" && WidgetUtils.getChildrenTreeIds(widget._id).includes(parentId))
      throw new MethodError(INVALID_ERROR, `Widget "${widget._id}" cannot be moved into itself`);
    return { widget, root: findRoot(widget) };
  });
}

/** The group that a widget has left forgets it; what the widget holds comes along to its page. */
export function followMove({ widget: { _id, parentId: formerId }, root }: Move): void {
  const widget = findWidget({ _id });
  if (!widget) return;
  const { parentId, communityId } = widget;
  if (formerId && formerId !== parentId)
    widgets().update({ _id: formerId, childrenIds: _id }, { $pull: { childrenIds: _id } }, { communityId });
  if (root) forgetInRoot(root, widget);

  const { pageId } = (parentId ? findWidget({ _id: parentId }) : undefined) ?? widget;
  const tree: Selector = { _id: { $in: WidgetUtils.getChildrenTreeIds(_id) } };
  widgets().update(
    { ...tree, pageId: { $ne: pageId ?? null } },
    pageId ? { $set: { pageId } } : { $unset: { pageId: "" } },
    { multi: true, skipHooks: true, communityId },
  );
  for (const each of pageId ? [] : widgets().table.find({ selector: tree })) addToRootDependencies(each);
}
