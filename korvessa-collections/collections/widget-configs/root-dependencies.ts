/*
 * Keeps on the root widget of a tree a list of the ids of widgets below it. Adding and removing
 * both climb from the widget to its root through the stored parents, so a removal has to come here
 * while those parents are still stored. The writes to the list skip hooks, and the list is taken
 * out of modifiers that editors send.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { findRoot, widgets } from "korvessa-collections/collections/widget-configs/tree";
import { _console } from "korvessa-utilities/common/console";
import { WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { omit } from "korvessa-vendor/lodash";

function rootOf(widget: Document): Document | undefined {
  const root = findRoot(widget);
  const { _id, widgetType, communityId } = widget;
  if (!root)
    _console.error(
      `Unable to find the root of widgetType=${String(widgetType)}, communityId=${String(communityId)} with _id=${_id}`,
    );
  return root;
}

/** The root of a site's layouts knows the widgets below it that belong to no page. */
export function addToRootDependencies(widget: Document): void {
  const root = rootOf(widget);
  if (!root || root._id === widget._id || widget["pageId"]) return;
  const { rootDependenciesIds: known, communityId } = root;
  // A widget already listed causes no write, so this may be called again for the same one.
  if (Array.isArray(known) && known.includes(widget._id)) return;
  const $addToSet = { rootDependenciesIds: widget._id };
  widgets().update({ _id: root._id }, { $addToSet }, { skipHooks: true, communityId });
}

/** Takes a widget and all that it holds out of what a root knows. */
export function forgetInRoot({ _id, communityId }: Document, widget: Document): void {
  const ids = { $in: WidgetUtils.getChildrenTreeIds(widget._id) };
  // The selector asks for the ids too, so a root that lists none of them is left unwritten.
  widgets().update(
    { _id, rootDependenciesIds: ids },
    { $pull: { rootDependenciesIds: ids } },
    { skipHooks: true, communityId },
  );
}

export function removeFromRootDependencies(widget: Document): void {
  const root = rootOf(widget);
  // Without a root there is no list to shorten, but a layout must still leave its site below.
  if (root) forgetInRoot(root, widget);
  if (widget["widgetType"] !== WIDGETS.LAYOUTS) return;
  _console.warn("This layout shouldn't be removed", widget);
  const { _id: layoutId, communityId } = widget;
  getCollection(COLLECTIONS_NAMES.SITES).update(
    { communityId, "pageLayouts.layoutId": layoutId },
    { $pull: { pageLayouts: { layoutId } } },
  );
}

/** Editors save widgets whole. What the collection keeps itself may have changed since they read it. */
export function updateFromRootDependencies(modifier: Modifier): Modifier {
  const { $set } = modifier;
  return $set ? { ...modifier, $set: omit($set, "rootDependenciesIds", "contentCount") } : modifier;
}
