import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import { closest, isCollapsed } from "./helpers";

/** Puts a caret that stands at the end of a link or token behind it: what is typed there belongs to the text around. */
export function leaveInline(editor: Editor): void {
  const { selection } = editor;
  const entry = closest(editor, "link", "token");
  if (!selection || !entry || !isCollapsed(editor)) return;
  const [node, path] = entry;
  if (("textMode" in node && node.textMode) || !Editor.isEnd(editor, selection.focus, path)) return;
  const next = Path.next(path);
  if (Node.has(editor, next)) Transforms.select(editor, Editor.start(editor, next));
}
