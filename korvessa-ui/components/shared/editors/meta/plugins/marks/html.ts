/*
 * Writes a text with its marks as nested elements, and reads such elements back into marks on the
 * texts inside them. The order of a text's keys decides the nesting, and withMark adds outer marks
 * behind inner ones, so nesting survives being read and written again.
 */
import { readFont, writeFont } from "korvessa-ui/components/shared/editors/meta/plugins/font/font-style";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import {
  escapeText,
  readStyle,
  writeElement,
  writeStyle,
} from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { FontMark, MarkName, RichNode, TextRun } from "korvessa-vendor/slate/nodes";
import { MARK_NAMES, MARKS } from "./constants";

type Mark = Readonly<{ [Name in MarkName]?: true } & { font?: FontMark }>;

const isMark = (name: string): name is MarkName => name in MARKS;

/** Gives every text in the nodes a mark. What they have already lies closer to the text. */
export const withMark = (nodes: readonly RichNode[], mark: Mark): RichNode[] =>
  nodes.map((node) => {
    if (!("text" in node)) return { ...node, children: withMark(node.children, mark) };
    // The node's own font wins value by value: a blue background inside a red one stays blue,
    // while a value set only outside is added.
    const font = mark.font && { font: { ...mark.font, ...node.font } };
    return { ...node, ...mark, ...font };
  });

function writeFontMark(font: FontMark, text: string): string {
  const style = writeStyle({ "background-color": font.backgroundColor, ...writeFont(font) });
  // A font that yields no style gets no span around the text.
  return style ? writeElement("span", { "data-font": true, style }, text) : text;
}

export function writeText({ text, ...marks }: TextRun): string {
  // Splits before escaping, so the br elements themselves are not escaped: "a\nb" becomes
  // "a<br/>b".
  let written = text.split("\n").map(escapeText).join("<br/>");
  // Each mark wraps what is written so far, so the first key ends up innermost: bold, then italic,
  // gives <em><b>…</b></em>.
  for (const name of Object.keys(marks)) {
    if (name === "font" && marks.font) written = writeFontMark(marks.font, written);
    else if (isMark(name) && marks[name]) written = writeElement(MARKS[name].tag, {}, written);
  }
  return written;
}

export const marksRule: Rule = {
  htmlDeserialize(element, next) {
    const mark = MARK_NAMES.find((name) => MARKS[name].tag === element.localName);
    if (mark) return withMark(next(element.childNodes), { [mark]: true });
    // Spans without data-font are left to other rules.
    if (element.localName !== "span" || !element.hasAttribute("data-font")) return undefined;
    const style = readStyle(element);
    const font = compact({ backgroundColor: style["background-color"], ...readFont(style) });
    return withMark(next(element.childNodes), { font });
  },
};
