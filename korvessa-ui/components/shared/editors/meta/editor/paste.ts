import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import { tidyCopied } from "korvessa-ui/components/shared/editors/meta/serializers/copied";
import { FOREIGN } from "korvessa-ui/components/shared/editors/meta/serializers/foreign";
import html from "korvessa-ui/components/shared/editors/meta/serializers/html/html";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { RichNode } from "korvessa-vendor/slate/nodes";
import { closest, isCollapsed, isList, isOfType, outerBlock } from "./helpers";

const isParagraph = isOfType("paragraph");
const isTable = isOfType("table");

/** What goes into the text at the caret: the words of a single paragraph, or items where items are. */
function toText(editor: Editor, nodes: readonly RichNode[]): readonly RichNode[] | undefined {
  const [only, ...others] = nodes;
  if (!only) return [];
  if (nodes.every(isInlineNode)) return nodes;
  const isWithinList = closest(editor, "list-item") !== undefined;
  if (others.length === 0 && isList(only) && isWithinList) return only.children;
  if (others.length === 0 && isParagraph(only) && only.subtype === "normal") return only.children;
  return nodes.every(isParagraph) ? nodes : undefined;
}

/** Puts whole blocks between those that are there; the one with the caret is cut in two where the caret stands. */
function insertBlocks(editor: Editor, blocks: readonly RichNode[]): void {
  if (!editor.selection) return;
  const { focus } = editor.selection;
  let at = outerBlock(editor, focus.path);
  const block = Node.get(editor, at);
  if (isParagraph(block) && Editor.isEmpty(editor, block)) Transforms.removeNodes(editor, { at });
  else {
    if (isParagraph(block) && !Editor.isEnd(editor, focus, at))
      Transforms.splitNodes(editor, { always: true });
    at = Path.next(at);
  }
  Transforms.insertNodes(editor, [...blocks], { at });
  const last = [...at.slice(0, -1), (at.at(-1) ?? 0) + blocks.length - 1];
  Transforms.select(editor, Editor.end(editor, last));
}

/** Whoever has put a table in writes on below it. */
function goBehindTable(editor: Editor): void {
  const table = closest(editor, "table");
  const behind = table && Path.next(table[1]);
  if (behind && Editor.hasPath(editor, behind)) Transforms.select(editor, Editor.start(editor, behind));
}

const isContent = (node: Node): node is RichNode => !Editor.isEditor(node);

/** Lets nodes in that were copied from one of our editors, or read from something else. */
export function takeFragments(editor: Editor): void {
  const { insertFragment } = editor;
  editor.insertFragment = (fragment, options) => {
    const nodes = fragment.filter(isContent);
    // Nothing may be left of the text: then it gets a new paragraph, and the caret has to be put there.
    if (!isCollapsed(editor)) editor.deleteFragment();
    if (!editor.selection) Transforms.select(editor, Editor.end(editor, []));
    Editor.withoutNormalizing(editor, () => {
      const text = toText(editor, nodes);
      if (text) insertFragment([...text], options);
      else insertBlocks(editor, nodes);
    });
    // The paragraph behind a table at the end is there only now.
    if (nodes.slice(-1).some(isTable)) goBehindTable(editor);
  };
}

const isBlank = (node: RichNode): boolean =>
  isParagraph(node) && node.children.every((child) => "text" in child && child.text === "");

/**
 * Puts in what was copied from another program, as nodes of ours: nothing else of it gets into the page. Answers whether
 * there was anything: some programs send markup without content beside their plain text.
 */
export function pasteHtml(editor: Editor, data: DataTransfer): boolean {
  const copied = data.getData("text/html");
  const nodes = html.deserialize(copied, { further: FOREIGN, withTokens: false, prepare: tidyCopied });
  if (nodes.every(isBlank)) return false;
  editor.insertFragment(nodes);
  return true;
}
