/*
 * Writes paragraphs as HTML and reads them back, and makes empty ones. The subtype is written as
 * tag, class and data attribute, of which readSubtype needs just one; it takes the attribute's
 * name as a parameter because list items use another.
 */
import { readFont, writeFont } from "korvessa-ui/components/shared/editors/meta/plugins/font/font-style";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import {
  readStyle,
  writeElement,
  writeStyle,
} from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import { clsx } from "korvessa-vendor/clsx";
import type { Paragraph, Subtype } from "korvessa-vendor/slate/nodes";
import {
  PARAGRAPH,
  PARAGRAPH_CLASS,
  PARAGRAPH_CLASSES,
  PARAGRAPH_TAGS,
  SOFT_BREAK_CLASS,
  SUBTYPES,
} from "./constants";

/**
 * A new object on each call, so no two paragraphs share their children. The empty text is needed,
 * as Slate wants at least one child in an element.
 */
export const createParagraph = (): Paragraph => ({
  type: PARAGRAPH,
  subtype: "normal",
  children: [{ text: "" }],
});

/** A paragraph says what it is three times; the first that can be read counts. */
export const readSubtype = (element: Element, attribute = "data-subtype"): Subtype | undefined =>
  SUBTYPES.find((subtype) => element.getAttribute(attribute) === subtype) ??
  SUBTYPES.find((subtype) => element.classList.contains(PARAGRAPH_CLASSES[subtype])) ??
  SUBTYPES.find((subtype) => element.localName === PARAGRAPH_TAGS[subtype]);

export const paragraphRule: Rule = {
  htmlSerialize(node, children) {
    // Gives every other node to the remaining rules.
    if (node.type !== PARAGRAPH) return undefined;
    const { subtype, alignment, font, softBreak } = node;
    return writeElement(
      PARAGRAPH_TAGS[subtype],
      {
        class: clsx(PARAGRAPH_CLASS, PARAGRAPH_CLASSES[subtype], softBreak && SOFT_BREAK_CLASS),
        "data-subtype": subtype,
        style: writeStyle({ ...writeFont(font), "text-align": alignment }),
      },
      ...children,
    );
  },
  // The class decides whether this is a paragraph at all, so a bare h2 is not taken here. With the
  // class but no readable subtype in attribute or classes, an h2 becomes heading2 by its tag, and
  // a div falls back to normal.
  htmlDeserialize(element, next) {
    if (!element.classList.contains(PARAGRAPH_CLASS)) return undefined;
    const style = readStyle(element);
    return {
      type: PARAGRAPH,
      subtype: readSubtype(element) ?? "normal",
      ...compact({
        alignment: style["text-align"],
        font: readFont(style),
        softBreak: element.classList.contains(SOFT_BREAK_CLASS) || undefined,
      }),
      children: next(element.childNodes),
    };
  },
};
