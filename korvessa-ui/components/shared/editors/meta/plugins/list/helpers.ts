import {
  atEach,
  blocksToChange,
  closest,
  getScopedBlocks,
  isCollapsed,
  isList,
  isOfType,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { MARK_NAMES } from "korvessa-ui/components/shared/editors/meta/plugins/marks/constants";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { ListKind } from "./html";

const listAround = (editor: Editor, path: Path) =>
  path.length > 1 ? Editor.parent(editor, path) : undefined;

export const getListKind = (editor: Editor): ListKind | undefined =>
  closest(editor, "ordered-list", "unordered-list")?.[0].type;

/** Takes an item out of all lists around it and makes it a paragraph. */
function toParagraph(editor: Editor, path: Path): void {
  const item = Node.get(editor, path);
  const ref = Editor.pathRef(editor, path);
  const subtype = (isOfType("list-item")(item) && item.subtype) || "normal";
  Transforms.unsetNodes(editor, [...MARK_NAMES], { at: path });
  Transforms.setNodes(editor, { type: "paragraph", subtype }, { at: path });
  while (ref.current && isList(listAround(editor, ref.current)?.[0] ?? editor))
    Transforms.liftNodes(editor, { at: ref.current });
  ref.unref();
}

/** Joins a new list with those of its kind right before and behind it. */
function joinNeighbours(editor: Editor, path: Path): void {
  const list = Node.get(editor, path);
  if (!isList(list)) return;
  const isSame = (at: Path): boolean => Node.has(editor, at) && isOfType(list.type)(Node.get(editor, at));
  if (isSame(Path.next(path))) Transforms.mergeNodes(editor, { at: Path.next(path) });
  if (Path.hasPrevious(path) && isSame(Path.previous(path))) Transforms.mergeNodes(editor, { at: path });
}

function makeList(editor: Editor, kind: ListKind): void {
  const paragraphs = blocksToChange(editor).filter(([{ type }]) => type === "paragraph");
  atEach(
    editor,
    paragraphs.map(([, path]) => path),
    (at) => {
      Transforms.setNodes(editor, { type: "list-item" }, { at });
      Transforms.unsetNodes(editor, "softBreak", { at });
      Transforms.wrapNodes(editor, { type: kind, children: [] }, { at });
      joinNeighbours(editor, at);
    },
  );
}

/** Makes the selection a list of a kind, gives a list the other kind, or ends the list that it is. */
function toggleList(editor: Editor, kind: ListKind): void {
  const items = getScopedBlocks(editor).map(([, path]) => path);
  if (items.length === 0) return makeList(editor, kind);
  if (getListKind(editor) === kind) return atEach(editor, items, (path) => toParagraph(editor, path));
  const lists = new Set(items.map((path) => Path.parent(path)));
  atEach(editor, [...lists], (at) => Transforms.setNodes(editor, { type: kind }, { at }));
  makeList(editor, kind);
}

export const orderedListStrategy = (editor: Editor): void => toggleList(editor, "ordered-list");
export const unorderedListStrategy = (editor: Editor): void => toggleList(editor, "unordered-list");

/** Moves an item one level deeper: into a list beside it, else into a new one. The first one has nobody to belong to. */
function deepen(editor: Editor, path: Path): void {
  if (!Path.hasPrevious(path)) return;
  const previous = Path.previous(path);
  const next = Path.next(path);
  const before = Node.get(editor, previous);
  if (isList(before)) {
    Transforms.moveNodes(editor, { at: path, to: [...previous, before.children.length] });
    const after = Node.has(editor, path) ? Node.get(editor, path) : undefined;
    // The item stood between two lists of the same level, which are one now.
    if (after && isOfType(before.type)(after)) Transforms.mergeNodes(editor, { at: path });
  } else if (Node.has(editor, next) && isList(Node.get(editor, next))) {
    Transforms.moveNodes(editor, { at: path, to: [...next, 0] });
  } else {
    const [list] = Editor.parent(editor, path);
    if (isList(list)) Transforms.wrapNodes(editor, { type: list.type, children: [] }, { at: path });
  }
}

const isNested = (editor: Editor, path: Path): boolean =>
  path.length > 2 && isList(Editor.node(editor, Path.parent(Path.parent(path)))[0]);

/** Whether an item of the selection lies in a list within a list. */
export const canDecreaseDepth = (editor: Editor): boolean =>
  getScopedBlocks(editor).some(([, path]) => isNested(editor, path));

export const increaseListDepthStrategy = (editor: Editor): void =>
  atEach(
    editor,
    getScopedBlocks(editor).map(([, path]) => path),
    (path) => deepen(editor, path),
  );

export const decreaseListDepthStrategy = (editor: Editor): void =>
  atEach(
    editor,
    getScopedBlocks(editor).map(([, path]) => path),
    (path) => isNested(editor, path) && Transforms.liftNodes(editor, { at: path }),
  );

/** Takes the item with the caret out of its list: one level, and from the outermost list into the text. */
function leaveItem(editor: Editor, path: Path): void {
  if (isNested(editor, path)) Transforms.liftNodes(editor, { at: path });
  else Editor.withoutNormalizing(editor, () => toParagraph(editor, path));
}

/** Enter or Backspace in an empty item: it leaves its list. Answers whether there was one. */
export function leaveEmptyItem(editor: Editor): boolean {
  const entry = closest(editor, "list-item");
  if (!entry || !isCollapsed(editor) || !Editor.isEmpty(editor, entry[0])) return false;
  leaveItem(editor, entry[1]);
  return true;
}

/** Backspace before the first letter of a list: there is no item to join, so this one leaves the list. */
export function leaveFirstItem(editor: Editor): boolean {
  const [, path] = closest(editor, "list-item") ?? [];
  if (!editor.selection || !path || !isCollapsed(editor) || Path.hasPrevious(path)) return false;
  const before = Editor.before(editor, editor.selection);
  if (before && Path.isDescendant(before.path, path)) return false;
  leaveItem(editor, path);
  return true;
}
