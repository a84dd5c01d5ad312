/*
 * Turns trees of rich nodes into HTML and back with one ordered list of rules. Writing goes from
 * the leaves up: the children of a node are written first, and the first rule that answers for the
 * node puts its HTML around them. Reading parses the text, lets the caller change the elements,
 * and walks them with a function that rules call again for the children, so that nodes nest as the
 * markup does. The results are arranged at each level and, at the end, brought into blocks.
 */
import { alignmentRule } from "korvessa-ui/components/shared/editors/meta/plugins/alignment/html";
import { blockquoteRule } from "korvessa-ui/components/shared/editors/meta/plugins/blockquote/html";
import { flowRule } from "korvessa-ui/components/shared/editors/meta/plugins/flow/html";
import { imageRule } from "korvessa-ui/components/shared/editors/meta/plugins/image/html";
import { linkRule } from "korvessa-ui/components/shared/editors/meta/plugins/link/html";
import { listRule } from "korvessa-ui/components/shared/editors/meta/plugins/list/html";
import { marksRule, writeText } from "korvessa-ui/components/shared/editors/meta/plugins/marks/html";
import {
  createParagraph,
  paragraphRule,
} from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import type { Next, Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { tableRule } from "korvessa-ui/components/shared/editors/meta/plugins/table/html";
import { thematicChangeRule } from "korvessa-ui/components/shared/editors/meta/plugins/thematic-change/html";
import { tokenRule } from "korvessa-ui/components/shared/editors/meta/plugins/token/html";
import { splitTokens } from "korvessa-ui/components/shared/editors/meta/plugins/token/tokens";
import type { RichElement, RichNode } from "korvessa-vendor/slate/nodes";
import { arrangeBlocks, arrangeElement, gatherItems, isInlineNode, joinTexts } from "./arrange";
import { isElement, parseRichText } from "./parse";
import { isLineOfItsOwn, readTextOf } from "./white-space";

/**
 * Compared with localName here and in ensure-valid-format, which looks through the same wrapper.
 */
export const MJML_BLOCK_WRAPPER = "mj-text";

/** What e-mail markup wraps around each block leaves no trace; text that stands in it alone is a paragraph. */
const mailTextRule: Rule = {
  htmlDeserialize: (element, next) =>
    element.localName === MJML_BLOCK_WRAPPER ? arrangeBlocks(next(element.childNodes)) : undefined,
};

/**
 * The order counts: the first rule that returns anything but undefined wins, and those after it
 * are not asked.
 */
const RULES: readonly Rule[] = [
  mailTextRule,
  tokenRule,
  imageRule,
  listRule,
  tableRule,
  paragraphRule,
  blockquoteRule,
  flowRule,
  thematicChangeRule,
  alignmentRule,
  linkRule,
  marksRule,
];

type ReadOptions = Readonly<{
  /** Texts that name a token become one. */
  withTokens?: boolean;
  /** Rules that come before ours. */
  further?: readonly Rule[];
  /** Changes the elements before they are read. */
  prepare?: (root: Element) => void;
}>;

export type Serializer = Readonly<{
  serialize: (nodes: readonly RichNode[]) => string;
  deserialize: (html: string, options?: ReadOptions) => RichNode[];
}>;

type Hooks = Readonly<{
  /** Gets each block at the top of the document as it would be written. */
  preSerialize?: (block: RichElement, html: string) => string;
}>;

function write(node: RichNode): string {
  if ("text" in node) return writeText(node);
  // Rules get their children as finished HTML. Before that, joinTexts puts the text of a plain
  // token back among its neighbours: "Hi ", "{{ name }}" and "!" of the same look are written as
  // one run.
  const children = joinTexts(node.children).map(write);
  for (const { htmlSerialize } of RULES) {
    const written = htmlSerialize?.(node, children);
    if (written !== undefined) return written;
  }
  // Ends the whole serialize call, so a node without a rule is not lost unnoticed.
  throw new Error(`No rule writes a node of the type "${node.type}"`);
}

/** Reads nodes with the rules. An element that none of them reads leaves its children. */
function readerOf({ withTokens = true, further = [] }: ReadOptions): Next {
  const rules = [...further, ...RULES];
  const readText = (text: string): RichNode[] =>
    withTokens
      ? splitTokens(text).map((piece) => (typeof piece === "string" ? { text: piece } : piece))
      : [{ text }];
  const readElement = (element: Element): RichNode[] => {
    // Comes before the rules, so further ones do not get to see a break.
    if (element.localName === "br") return [{ text: "\n" }];
    for (const { htmlDeserialize } of rules) {
      // With undefined the next rule is tried, while an empty array is an answer and drops the
      // element. One element can also give several nodes: arrangeElement splits a paragraph around
      // a block.
      const found = htmlDeserialize?.(element, next);
      if (found !== undefined)
        return [found].flat().flatMap((node) => ("text" in node ? node : arrangeElement(node)));
    }
    return next(element.childNodes);
  };
  const next: Next = (children) => {
    const nodes: RichNode[] = [];
    // A child that gives no nodes leaves this as it was, so the end of a line still counts for the
    // next child that gives some.
    let wasLine = false;
    for (const child of children) {
      const isLine = isLineOfItsOwn(child);
      const found = isElement(child) ? readElement(child) : readText(readTextOf(child));
      const [first] = found;
      const last = nodes.at(-1);
      // Keeps lines apart that became mere inline nodes: "a", a line element read as "b", then "c"
      // give a, break, b, break, c. Beside a block no break is added.
      if ((isLine || wasLine) && first && last && isInlineNode(first) && isInlineNode(last))
        nodes.push({ text: "\n" });
      nodes.push(...found);
      if (first) wasLine = isLine;
    }
    return nodes;
  };
  return next;
}

/** Writes the editor's documents as text and reads them again. */
export const buildHtmlSerializer = ({ preSerialize }: Hooks = {}): Serializer => ({
  serialize: (nodes) =>
    nodes
      .map((node) => ("text" in node || !preSerialize ? write(node) : preSerialize(node, write(node))))
      .join(""),
  deserialize(html, options = {}) {
    const root = parseRichText(html);
    options.prepare?.(root);
    // Blanks between blocks are gone before gatherItems runs, so two loose items with a space
    // between them share one list.
    const blocks = gatherItems(arrangeBlocks(readerOf(options)(root.childNodes)));
    return blocks.length > 0 ? blocks : [createParagraph()];
  },
});
