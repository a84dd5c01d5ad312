import { guardCells } from "korvessa-ui/components/shared/editors/meta/plugins/table/guard-cells";
import { CONTAINERS, isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import { createEditor, Editor, Element, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry } from "korvessa-vendor/slate";
import { withHistory } from "korvessa-vendor/slate-history";
import { withReact } from "korvessa-vendor/slate-react";
import type { Image } from "korvessa-vendor/slate/nodes";
import { breakBlock } from "./break-block";
import { isList, isOfType } from "./helpers";
import { createSpareParagraph, placeOfLastParagraph } from "./last-paragraph";
import { leaveInline } from "./leave-inline";
import { watchCaret } from "./moved-caret";
import { pasteHtml, takeFragments } from "./paste";
import type { EditorPlugin } from "./plugin";

const isItem = isOfType("list-item");
const holdsBlocks = isOfType(...CONTAINERS);

const isMovable = (node: Node) =>
  isOfType("image")(node) || (isOfType("token")(node) && node.kind === "COMPONENT");

/** Items that have lost their list get one; whoever stands in a list is an item. Answers whether anything was wrong. */
export function tryFixList(editor: Editor, [node, path]: NodeEntry): boolean {
  if (!Element.isElement(node)) return false;
  const [parent] = Editor.parent(editor, path);
  if (isItem(node) && !isList(parent)) {
    const previous = Path.hasPrevious(path) ? Node.get(editor, Path.previous(path)) : undefined;
    Transforms.wrapNodes(editor, { type: "unordered-list", children: [] }, { at: path });
    if (previous && isOfType("unordered-list")(previous)) Transforms.mergeNodes(editor, { at: path });
    return true;
  }
  if (isList(parent) && isOfType("paragraph")(node)) {
    Transforms.setNodes(editor, { type: "list-item" }, { at: path });
    return true;
  }
  return false;
}

/** A paragraph follows a last picture, table or rule, see `last-paragraph`. */
function addLastParagraph(editor: Editor): boolean {
  const at = placeOfLastParagraph(editor.children);
  if (at !== undefined) Transforms.insertNodes(editor, createSpareParagraph(), { at: [at] });
  return at !== undefined;
}

/** Pictures and component tokens are blocks between blocks, and part of the text within one. */
function fixPlace(editor: Editor, [node, path]: NodeEntry): boolean {
  const [parent] = Editor.parent(editor, path);
  const isWithinText =
    !Editor.isEditor(parent) &&
    !holdsBlocks(parent) &&
    (isOfType("paragraph", "link")(parent) || parent.children.some((child) => "text" in child));
  const isInline = "inline" in node && node.inline === true;
  if (isInline === isWithinText) return false;
  Transforms.setNodes<Image>(editor, { inline: isWithinText || undefined }, { at: path });
  return true;
}

const isEmptyText = (node: Node): boolean => "text" in node && node.text === "";

/** Keeps a document in the order that its stored form has. Answers whether anything was wrong. */
function putInOrder(editor: Editor, entry: NodeEntry): boolean {
  const [node, path] = entry;
  if (path.length === 0) return addLastParagraph(editor);
  if (!Element.isElement(node)) return false;
  const isLostLink = isOfType("link")(node) && Node.string(node) === "" && node.children.every(isEmptyText);
  if (isLostLink || (holdsBlocks(node) && node.children.every(isEmptyText))) {
    Transforms.removeNodes(editor, { at: path });
    return true;
  }
  return (isMovable(node) && fixPlace(editor, entry)) || tryFixList(editor, entry);
}

/** An editor of rich text with these features. It can hold whatever a stored text has, whether or not it can make it. */
export function createRichEditor(plugins: readonly EditorPlugin[]): Editor {
  const editor = withHistory(withReact(createEditor()));
  const { normalizeNode, isVoid } = editor;
  editor.isInline = isInlineNode;
  editor.isVoid = (element) => isMovable(element) || element.type === "thematic-change" || isVoid(element);
  editor.isSelectable = (element) => !(element.type === "image" && element.attachment);
  editor.normalizeNode = (entry, options) => {
    if (!putInOrder(editor, entry)) normalizeNode(entry, options);
  };
  const { insertBreak, insertText } = editor;
  editor.insertText = (text, options) => {
    leaveInline(editor);
    insertText(text, options);
  };
  editor.insertBreak = () => {
    if (!breakBlock(editor)) insertBreak();
  };
  editor.insertSoftBreak = () => editor.insertText("\n");
  takeFragments(editor);
  guardCells(editor);
  editor.insertData = (data) => {
    // What was copied from one of our editors comes with its nodes.
    if (!editor.insertFragmentData(data) && !pasteHtml(editor, data)) editor.insertTextData(data);
  };
  for (const { extend } of plugins) extend?.(editor);
  watchCaret(editor);
  return editor;
}
