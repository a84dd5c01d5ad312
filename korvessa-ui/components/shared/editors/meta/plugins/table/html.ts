/*
 * Writes the parts of a table as HTML elements and reads them back by their class names. Both
 * directions use the same map of classes, so what was written is known again when read.
 */
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { TablePart } from "korvessa-vendor/slate/nodes";

const TABLE_TAGS = { table: "table", "table-row": "tr", "table-cell": "td" } as const;
export const TABLE_CLASSES = {
  table: "table-node",
  "table-row": "table-row-node",
  "table-cell": "table-cell-node",
} as const;

const PARTS: readonly TablePart["type"][] = ["table", "table-row", "table-cell"];

export const tableRule: Rule = {
  htmlSerialize(node, children) {
    if (node.type !== "table" && node.type !== "table-row" && node.type !== "table-cell") return undefined;
    return writeElement(TABLE_TAGS[node.type], { class: TABLE_CLASSES[node.type] }, ...children);
  },
  /** The first class that names a part counts, whatever the tag. */
  htmlDeserialize(element, next) {
    // The class "x table-row-node" gives ["table-row"]. Without a known class the list is empty,
    // so types[0] and the answer are undefined.
    const types = [...element.classList].flatMap(
      (name) => PARTS.find((part) => TABLE_CLASSES[part] === name) ?? [],
    );
    return types[0] && { type: types[0], children: next(element.childNodes) };
  },
};
