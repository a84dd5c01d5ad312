import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import type { PlainToken, RichElement, RichNode, TextRun } from "korvessa-vendor/slate/nodes";

/** Pictures and component tokens may stand on their own or within a text. */
const isMovable = (node: RichNode): boolean =>
  !("text" in node) && (node.type === "image" || (node.type === "token" && node.kind === "COMPONENT"));

const isPlainToken = (node: RichNode): node is PlainToken =>
  "type" in node && node.type === "token" && node.kind === "PLAIN";

export const isInlineNode = (node: RichNode): boolean =>
  "text" in node || node.type === "link" || isPlainToken(node) || ("inline" in node && node.inline === true);

const isBlock = (node: RichNode): boolean => !isInlineNode(node) && !isMovable(node);

const isBlank = (node: RichNode): boolean => "text" in node && node.text.trim() === "";

const place = (node: RichNode, isWithinText: boolean): RichNode => {
  if ("text" in node || !(node.type === "image" || (node.type === "token" && node.kind === "COMPONENT")))
    return node;
  const { inline: _, ...others } = node;
  return isWithinText ? { ...others, inline: true } : others;
};

/** The order of the marks counts too: it is how they lie in each other. */
const looksLike = (a: TextRun, b: TextRun): boolean =>
  JSON.stringify({ ...a, text: "" }) === JSON.stringify({ ...b, text: "" });

/** Texts with the texts of plain tokens between them: these are written as if they had been typed. */
export const joinTexts = (nodes: readonly RichNode[]): RichNode[] => {
  const joined: RichNode[] = [];
  for (const node of nodes.flatMap((given) => (isPlainToken(given) ? given.children : given))) {
    const last = joined.at(-1);
    if ("text" in node && last && "text" in last && looksLike(last, node))
      joined[joined.length - 1] = { ...last, text: last.text + node.text };
    else joined.push(node);
  }
  return joined;
};

/** Texts of the same look become one, and a text stands on each side of an element, so that a caret finds a place. */
function arrangeText(nodes: readonly RichNode[]): RichNode[] {
  const arranged: RichNode[] = [];
  for (const node of nodes) {
    const last = arranged.at(-1);
    if (!("text" in node)) {
      if (!last || !("text" in last)) arranged.push({ text: "" });
      arranged.push(place(node, true));
    } else if (last && "text" in last && (node.text === "" || last.text === "" || looksLike(last, node))) {
      const marks = last.text === "" ? node : last;
      arranged[arranged.length - 1] = { ...marks, text: last.text + node.text };
    } else arranged.push(node);
  }
  const last = arranged.at(-1);
  return last && "text" in last ? arranged : [...arranged, { text: "" }];
}

type Wrap = (children: RichNode[]) => RichElement;

/** Nodes as they may follow each other between blocks. Loose text is wrapped; blanks between blocks are nothing. */
export function arrangeBlocks(
  nodes: readonly RichNode[],
  wrap: Wrap = (children) => ({ ...createParagraph(), children }),
): RichNode[] {
  const blocks: RichNode[] = [];
  let loose: RichNode[] = [];
  const wrapLoose = (): void => {
    if (loose.every(isMovable)) blocks.push(...loose.map((node) => place(node, false)));
    else if (!loose.every(isBlank)) blocks.push(wrap(arrangeText(loose)));
    loose = [];
  };
  for (const node of nodes) {
    if (!isBlock(node)) {
      loose.push(node);
      continue;
    }
    wrapLoose();
    blocks.push(node);
  }
  wrapLoose();
  return blocks;
}

/** Items that stand in no list get one, together with those that follow them. */
export function gatherItems(blocks: readonly RichNode[]): RichNode[] {
  const gathered: RichNode[] = [];
  let items: RichNode[] | undefined;
  for (const block of blocks) {
    const isItem = "type" in block && block.type === "list-item";
    if (isItem && items) items.push(block);
    else gathered.push(isItem ? { type: "unordered-list", children: (items = [block]) } : block);
    if (!isItem) items = undefined;
  }
  return gathered;
}

/** The inline content of whatever is in the nodes. */
const flatten = (nodes: readonly RichNode[]): RichNode[] =>
  nodes.flatMap((node) => ("text" in node || !isBlock(node) ? node : flatten(node.children)));

/** What holds blocks only. */
export const CONTAINERS = [
  "ordered-list",
  "unordered-list",
  "table",
  "table-row",
  "blockquote",
  "flow",
  "alignment",
] as const satisfies readonly RichElement["type"][];

/**
 * An element whose children are in order. No paragraph holds a block: one that was written so is split around it, as a
 * browser would show it.
 */
export function arrangeElement(element: RichElement): RichNode[] {
  const { children } = element;
  if (element.type === "link") return [{ ...element, children: arrangeText(flatten(children)) }];
  if (CONTAINERS.some((type) => type === element.type))
    return [{ ...element, children: arrangeBlocks(children) }];
  if (!children.some(isBlock)) return [{ ...element, children: arrangeText(children) }];
  if (element.type === "paragraph")
    return arrangeBlocks(children, (texts) => ({ ...element, children: texts }));
  return [{ ...element, children: arrangeBlocks(children) }];
}
