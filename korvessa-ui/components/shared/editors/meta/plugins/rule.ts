import type { RichElement, RichNode } from "korvessa-vendor/slate/nodes";

/** Reads further elements and texts with the same rules. */
export type Next = (nodes: Iterable<Node>) => RichNode[];

/**
 * How one kind of node is stored. A rule that answers nothing leaves the node or the element to the others.
 * Rules know nothing of the editor, so whoever only writes rich text does not load it.
 */
export type Rule = Readonly<{
  htmlSerialize?: (node: RichElement, children: readonly string[]) => string | undefined;
  htmlDeserialize?: (element: Element, next: Next) => RichNode | RichNode[] | undefined;
}>;

/** The object without its empty values. */
export const compact = <Data extends object>(data: Data): Partial<Data> => {
  const kept: Partial<Data> = { ...data };
  for (const key in kept) if (!kept[key]) delete kept[key];
  return kept;
};
