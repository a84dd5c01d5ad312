import { createImage } from "korvessa-ui/components/shared/editors/meta/plugins/image/html";
import { withMark } from "korvessa-ui/components/shared/editors/meta/plugins/marks/html";
import { readLink } from "korvessa-ui/components/shared/editors/meta/plugins/link/html";
import {
  PARAGRAPH_TAGS,
  SUBTYPES,
} from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/constants";
import type { Next, Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { MarkName, RichElement, RichNode, Subtype } from "korvessa-vendor/slate/nodes";
import { arrangeBlocks } from "./arrange";
import { readStyle } from "./markup";
import { isParagraphTag } from "./parse";

type Read = (element: Element, next: Next) => RichNode | RichNode[] | undefined;

const paragraph =
  (subtype: Subtype): Read =>
  (element, next) => ({ type: "paragraph", subtype, children: next(element.childNodes) });

const block =
  (type: Exclude<RichElement["type"], "paragraph" | "token" | "flow" | "image" | "link">): Read =>
  (element, next) => ({ type, children: next(element.childNodes) });

const pass: Read = (element, next) => next(element.childNodes);

/** What stands around blocks becomes these blocks; text that stands in it alone, a paragraph. */
const section: Read = (element, next) => arrangeBlocks(next(element.childNodes));

/** An item with paragraphs of its own is one line; the lists within follow it. */
const item: Read = (element, next) => {
  const children = next(element.childNodes);
  const isList = (node: RichNode): boolean => "type" in node && /^(?:un)?ordered-list$/.test(node.type);
  const text = children
    .filter((node) => !isList(node))
    .flatMap((node, index) =>
      "type" in node && node.type === "paragraph"
        ? [...(index > 0 ? [{ text: "\n" }] : []), ...node.children]
        : node,
    );
  return [{ type: "list-item", children: text }, ...children.filter(isList)];
};

/** A line break at the end of code begins no further line. */
const withoutLastBreak = (nodes: RichNode[]): RichNode[] =>
  nodes.map((node, index) =>
    "text" in node && index === nodes.length - 1 ? { ...node, text: node.text.replace(/\n$/, "") } : node,
  );

const headings = Object.fromEntries(SUBTYPES.map((subtype) => [PARAGRAPH_TAGS[subtype], paragraph(subtype)]));

const ELEMENTS: Readonly<Record<string, Read>> = {
  ...headings,
  h5: paragraph("heading4"),
  h6: paragraph("heading4"),
  pre: (element, next) => ({
    type: "paragraph",
    subtype: "normal",
    children: withoutLastBreak(next(element.childNodes)),
  }),
  ul: block("unordered-list"),
  ol: block("ordered-list"),
  li: item,
  blockquote: block("blockquote"),
  hr: () => ({ type: "thematic-change", children: [{ text: "" }] }),
  table: block("table"),
  thead: pass,
  tbody: pass,
  tfoot: pass,
  tr: block("table-row"),
  th: block("table-cell"),
  div: section,
  section,
  article: section,
  main: section,
  header: section,
  footer: section,
  a(element, next) {
    const { href } = readLink(element);
    const children = next(element.childNodes);
    return href ? { type: "link", href, target: "_blank", children } : children;
  },
  /** Only what others can fetch too. */
  img(element) {
    const src = element.getAttribute("src") ?? "";
    const alt = element.getAttribute("alt");
    return /^(?:https?:)?\/\//.test(src) ? createImage({ src, ...(alt && { alt }) }) : [];
  },
  style: () => [],
  script: () => [],
  title: () => [],
};

const TAGS: Readonly<Record<string, MarkName>> = {
  b: "bold",
  strong: "bold",
  i: "italic",
  em: "italic",
  u: "underline",
  ins: "underline",
  s: "strikethrough",
  del: "strikethrough",
  strike: "strikethrough",
  sub: "subscript",
  sup: "superscript",
};

/** Some programs write every mark as a style, and say by one that a "b" is not bold. */
function marksOf(element: Element): MarkName[] {
  const style = readStyle(element);
  const weight = style["font-weight"];
  const decoration = `${style["text-decoration"]} ${style["text-decoration-line"]}`;
  const tag = TAGS[element.localName];
  const marks: (MarkName | false | undefined)[] = [
    tag === "bold" && weight && !/bold|[6-9]00/.test(weight) ? undefined : tag,
    weight !== undefined && /bold|[6-9]00/.test(weight) && "bold",
    style["font-style"] === "italic" && "italic",
    decoration.includes("underline") && "underline",
    decoration.includes("line-through") && "strikethrough",
  ];
  return [...new Set(marks.filter((mark) => mark !== undefined && mark !== false))];
}

const isInlineElement = ({ localName }: Element): boolean =>
  localName in TAGS || /^(?:span|font)$/.test(localName);

const readMarked = (element: Element, next: Next): RichNode[] =>
  withMark(next(element.childNodes), Object.fromEntries(marksOf(element).map((mark) => [mark, true])));

const readForeign = (element: Element, next: Next): RichNode | RichNode[] | undefined => {
  if (isParagraphTag(element)) return paragraph("normal")(element, next);
  // Spreadsheets mark whole cells.
  if (element.localName === "td") return { type: "table-cell", children: readMarked(element, next) };
  const read = ELEMENTS[element.localName];
  if (read) return read(element, next);
  return isInlineElement(element) ? readMarked(element, next) : undefined;
};

/**
 * Reads what other programs have written. Structure, marks, links and pictures are kept; fonts and colours are those of
 * the text around it.
 */
export const FOREIGN: readonly Rule[] = [{ htmlDeserialize: readForeign }];

const isOurs = (element: Element): boolean =>
  /-node\b|\beditor-link\b/.test(element.className) || element.hasAttribute("data-font");

/** The same for a stored text, in which blocks of our editors stand between the others: these are read as ever. */
export const PARTLY_FOREIGN: readonly Rule[] = [
  { htmlDeserialize: (element, next) => (isOurs(element) ? undefined : readForeign(element, next)) },
];
