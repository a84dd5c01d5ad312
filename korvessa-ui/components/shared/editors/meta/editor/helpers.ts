import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import { Editor, Element, Node, Path, Range, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry } from "korvessa-vendor/slate";
import type { ListItem, Paragraph, RichElement } from "korvessa-vendor/slate/nodes";

export type TypeOf = RichElement["type"];
type Having<Type, Node> = Node extends { type: infer Own }
  ? [Extract<Type, Own>] extends [never]
    ? never
    : Node
  : never;
export type ElementOf<Type extends TypeOf> = Having<Type, RichElement>;

export const isOfType =
  <Type extends TypeOf>(...types: readonly Type[]) =>
  (node: Node): node is ElementOf<Type> =>
    Element.isElement(node) && types.some((type) => type === node.type);

export const isList = isOfType("ordered-list", "unordered-list");

/** The nearest element of a type around the selection's focus. */
export function closest<Type extends TypeOf>(
  editor: Editor,
  ...types: readonly Type[]
): NodeEntry<ElementOf<Type>> | undefined {
  const { selection } = editor;
  if (!selection || !Node.has(editor, selection.focus.path)) return undefined;
  const [entry] = Editor.nodes(editor, {
    at: selection.focus,
    match: isOfType(...types),
    mode: "lowest",
    voids: true,
  });
  return entry;
}

export type TextBlock = Paragraph | ListItem;
const isTextBlock = isOfType("paragraph", "list-item");

/** The selected paragraphs and list items. One that the selection only touches at its very beginning does not count. */
export function selectedBlocks(editor: Editor): NodeEntry<TextBlock>[] {
  if (!editor.selection) return [];
  const at = Editor.unhangRange(editor, editor.selection);
  return [...Editor.nodes(editor, { at, match: isTextBlock, mode: "lowest" })];
}

const isCell = isOfType("table-cell");

/** Makes a paragraph of the text that stands in a cell by itself. */
export function wrapBareText(editor: Editor, [cell, at]: NodeEntry<ElementOf<"table-cell">>): boolean {
  if (!cell.children.every(isInlineNode)) return false;
  const match = (_: Node, path: Path): boolean => path.length === at.length + 1;
  Transforms.wrapNodes(editor, { ...createParagraph(), children: [] }, { at, match });
  return true;
}

/** The same, to change them: in a cell without a paragraph there is one then. */
export function blocksToChange(editor: Editor): NodeEntry<TextBlock>[] {
  const cells = editor.selection ? [...Editor.nodes(editor, { match: isCell })] : [];
  for (const cell of cells) wrapBareText(editor, cell);
  return selectedBlocks(editor);
}

/** The selected items of lists. */
export const getScopedBlocks = (editor: Editor): NodeEntry<ListItem>[] =>
  selectedBlocks(editor).flatMap(([node, path]) => (node.type === "list-item" ? [[node, path]] : []));

/** Does something at each of several places, of which each may move the next. */
export function atEach(editor: Editor, paths: readonly Path[], change: (path: Path) => void): void {
  const refs = paths.map((path) => Editor.pathRef(editor, path));
  Editor.withoutNormalizing(editor, () => {
    for (const ref of refs) {
      const path = ref.unref();
      if (path) change(path);
    }
  });
}

/** Puts a block behind another one, or before one that is empty: there the writer goes on. Answers its place. */
export function insertBeside(editor: Editor, block: RichElement, path: Path): Path {
  const node = Node.get(editor, path);
  const isFree = isOfType("paragraph")(node) && Editor.isEmpty(editor, node);
  const at = isFree ? path : Path.next(path);
  Transforms.insertNodes(editor, block, { at });
  return at;
}

/** The block that can have others beside it: a paragraph, a whole list, a picture. */
export function outerBlock(editor: Editor, path: Path): Path {
  const lists = Editor.levels(editor, { at: path, match: isOfType("ordered-list", "unordered-list") });
  for (const [, at] of lists) return at;
  const blocks = Editor.levels(editor, {
    at: path,
    match: (node) => Element.isElement(node) && !isInlineNode(node),
    reverse: true,
    voids: true,
  });
  for (const [, at] of blocks) return at;
  return path.slice(0, 1);
}

/** What the selection has selected, or the caret's place. */
export const isCollapsed = ({ selection }: Editor): boolean => !selection || Range.isCollapsed(selection);
