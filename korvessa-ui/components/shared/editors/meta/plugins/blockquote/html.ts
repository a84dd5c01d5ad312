/*
 * Writes a quotation node as a blockquote element with a class of its own and reads it back.
 */
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";

export const BLOCKQUOTE = "blockquote";
export const BLOCKQUOTE_CLASS = "blockquote-node";

export const blockquoteRule: Rule = {
  htmlSerialize: (node, children) =>
    node.type === BLOCKQUOTE ? writeElement(BLOCKQUOTE, { class: BLOCKQUOTE_CLASS }, ...children) : undefined,
  // The class is asked for, not the tag: a blockquote element without it gets undefined here.
  htmlDeserialize: (element, next) =>
    element.classList.contains(BLOCKQUOTE_CLASS)
      ? { type: BLOCKQUOTE, children: next(element.childNodes) }
      : undefined,
};
