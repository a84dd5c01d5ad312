/*
 * Writes an alignment node as a div with a class and a `text-align` style, and reads such a div
 * back; either direction answers undefined for what it does not handle.
 */
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import {
  readStyle,
  writeElement,
  writeStyle,
} from "korvessa-ui/components/shared/editors/meta/serializers/markup";

export const ALIGNMENT = "alignment";
export const ALIGNMENT_CLASS = "alignment-node";

/** Blocks that are aligned together. The editor makes none, but stored texts have them. */
export const alignmentRule: Rule = {
  htmlSerialize(node, children) {
    if (node.type !== ALIGNMENT) return undefined;
    const style = writeStyle({ "text-align": node.alignment });
    return writeElement("div", { class: ALIGNMENT_CLASS, style }, ...children);
  },
  htmlDeserialize(element, next) {
    // The class alone decides: further classes do not matter, and an element that merely has a
    // `text-align` is not taken.
    if (!element.classList.contains(ALIGNMENT_CLASS)) return undefined;
    const alignment = readStyle(element)["text-align"];
    return { type: ALIGNMENT, ...compact({ alignment }), children: next(element.childNodes) };
  },
};
