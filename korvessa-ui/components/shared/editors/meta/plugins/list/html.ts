/*
 * Turns lists and their items into HTML and reads them back. Writing picks the tag and class by
 * the node's type, while reading goes by classes alone, so the class names here are part of the
 * stored format. An item's marks travel as classes, its alignment and font as style, and its
 * subtype as both a class and a data attribute.
 */
import { readFont, writeFont } from "korvessa-ui/components/shared/editors/meta/plugins/font/font-style";
import { MARK_NAMES, markClass } from "korvessa-ui/components/shared/editors/meta/plugins/marks/constants";
import { PARAGRAPH_CLASSES } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/constants";
import { readSubtype } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import {
  readStyle,
  writeElement,
  writeStyle,
} from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import { clsx } from "korvessa-vendor/clsx";
import type { List, ListItem } from "korvessa-vendor/slate/nodes";

export const LIST_ITEM = "list-item";
export const LIST_ITEM_CLASS = "list-item-node";
export const LIST_TAGS = { "ordered-list": "ol", "unordered-list": "ul" } as const;
/**
 * Reading finds the kind of a list by these, not by ol or ul: change one, and lists stored with
 * the old class are no longer recognised here.
 */
export const LIST_CLASSES = {
  "ordered-list": "ordered-list-node",
  "unordered-list": "unordered-list-node",
} as const;
const SUBTYPE = "data-paragraph-subtype";

export type ListKind = List["type"];

/**
 * Builds the class from what the item has: a bold item of subtype heading1 gets "list-item-node
 * heading1-paragraph-node bold-node". clsx leaves out the empty values.
 */
export const itemClass = (item: ListItem): string =>
  clsx(
    LIST_ITEM_CLASS,
    item.subtype && PARAGRAPH_CLASSES[item.subtype],
    MARK_NAMES_ON_ITEMS.map((mark) => item[mark] && markClass(mark)),
  );

/** The order of their classes. */
const MARK_NAMES_ON_ITEMS = [
  "bold",
  "italic",
  "strikethrough",
  "underline",
  "superscript",
  "subscript",
] as const;

const KINDS: readonly ListKind[] = ["ordered-list", "unordered-list"];

export const listRule: Rule = {
  htmlSerialize(node, children) {
    if (node.type === "ordered-list" || node.type === "unordered-list")
      return writeElement(LIST_TAGS[node.type], { class: LIST_CLASSES[node.type] }, ...children);
    // Other kinds of nodes get undefined, which leaves them to the other rules.
    if (node.type !== LIST_ITEM) return undefined;
    const style = writeStyle({ "text-align": node.alignment, ...writeFont(node.font) });
    return writeElement("li", { class: itemClass(node), style, [SUBTYPE]: node.subtype }, ...children);
  },
  htmlDeserialize(element, next) {
    const { classList } = element;
    if (classList.contains(LIST_ITEM_CLASS)) {
      const style = readStyle(element);
      // The order of MARK_NAMES does not matter here, since each found mark becomes a key of its
      // own with the value true.
      const marks = MARK_NAMES.filter((mark) => classList.contains(markClass(mark)));
      return {
        type: LIST_ITEM,
        ...compact({
          alignment: style["text-align"],
          font: readFont(style),
          subtype: readSubtype(element, SUBTYPE),
        }),
        ...Object.fromEntries(marks.map((mark) => [mark, true])),
        children: next(element.childNodes),
      };
    }
    // Without one of the two classes, type is undefined and so is the answer, even for an ol or ul
    // element.
    const type = KINDS.find((kind) => classList.contains(LIST_CLASSES[kind]));
    return type && { type, children: next(element.childNodes) };
  },
};
