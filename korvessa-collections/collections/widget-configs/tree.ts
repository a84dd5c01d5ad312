import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export const widgets = () => getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);

export const findWidget = (selector: Selector): Document | undefined =>
  widgets().table.find({ selector, limit: 1 })[0];

export const childrenIdsOf = ({ childrenIds }: Document): readonly string[] => textsIn(childrenIds);

/** The outermost widget around another one. Nothing when one of those between them is gone. */
export function findRoot(widget: Document): Document | undefined {
  const seen = new Set<string>();
  let root = widget;
  while (!seen.has(root._id)) {
    seen.add(root._id);
    const { _id, parentId } = root;
    // Layouts share their sections, which therefore have no parent.
    const holder = findWidget(parentId ? { _id: parentId } : { childrenIds: _id });
    if (!holder) return parentId ? undefined : root;
    root = holder;
  }
  return undefined;
}
