import { closest, isCollapsed, isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import { HistoryEditor } from "korvessa-vendor/slate-history";
import type { NodeEntry, PathRef } from "korvessa-vendor/slate";
import type { Link, LinkData } from "korvessa-vendor/slate/nodes";
import { LINK, safeAddress } from "./html";

const isLink = isOfType(LINK);

/** The link at the selection. */
export const getInline = (editor: Editor): NodeEntry<Link> | undefined => closest(editor, LINK);

/** The link of each editor whose address is still to be entered. */
const pending = new WeakMap<Editor, PathRef>();

/** Whoever turns to something else without having entered an address leaves no link. */
export function endPendingLink(editor: Editor): void {
  const path = pending.get(editor)?.unref();
  pending.delete(editor);
  const link = path && Node.has(editor, path) ? Node.get(editor, path) : editor;
  if (path && isLink(link) && !link.href) HistoryEditor.withMerging(editor, () => removeLink(editor, path));
}

/** Whether this is the link whose address is still to be entered. */
export const isPending = (editor: Editor, path: Path): boolean => {
  const pendingPath = pending.get(editor)?.current;
  return pendingPath != null && Path.equals(pendingPath, path);
};

/** Ends a link without an address when the caret has left it. */
export function watchPendingLink(editor: Editor): void {
  const { onChange } = editor;
  editor.onChange = (options) => {
    const path = pending.get(editor)?.current;
    const link = editor.selection && getInline(editor);
    if (path && editor.selection && !(link && Path.equals(link[1], path))) endPendingLink(editor);
    onChange(options);
  };
}

/** Makes the selected text a link, or puts in one whose text is still to be entered. */
export function applyLink(
  editor: Editor,
  data: LinkData & Readonly<{ text?: string; textMode?: true }> = {},
): void {
  const { text, ...link } = data;
  const isNew = isCollapsed(editor);
  endPendingLink(editor);
  Editor.withoutNormalizing(editor, () => {
    if (isNew || text) {
      const marks = Editor.marks(editor) ?? {};
      if (!isNew) Editor.deleteFragment(editor);
      const children = [{ ...marks, text: text || " " }];
      Transforms.insertNodes(editor, { type: LINK, ...compact(link), children }, { select: true });
      return;
    }
    Transforms.unwrapNodes(editor, { match: isLink, split: true });
    Transforms.wrapNodes(editor, { type: LINK, ...compact(link), children: [] }, { split: true });
    Transforms.collapse(editor, { edge: "end" });
  });
  const made = getInline(editor);
  if (made && !link.href) pending.set(editor, Editor.pathRef(editor, made[1]));
}

type Entered = LinkData & Readonly<{ text?: string }>;

/** Gives a link its address, target and text. It has been entered then. */
export function reapplyLink(
  editor: Editor,
  at: Path,
  { href, target, text }: LinkData & { text?: string },
): void {
  // Making a link and entering its address is one step for who takes it back.
  const enter = (): void => enterLink(editor, at, { href, target, text });
  if (isPending(editor, at)) HistoryEditor.withMerging(editor, enter);
  else enter();
}

function enterLink(editor: Editor, at: Path, { href, target, text }: Entered): void {
  Editor.withoutNormalizing(editor, () => {
    const data = { href: safeAddress(href), target: target || undefined, textMode: undefined };
    Transforms.setNodes<Link>(editor, data, { at });
    if (text === undefined || text === Editor.string(editor, at)) return;
    const [first] = Editor.first(editor, at);
    const marks = "text" in first ? first : {};
    Transforms.insertNodes(editor, { ...marks, text }, { at: [...at, 0] });
    for (
      let rest = Editor.node(editor, at)[0];
      isLink(rest) && rest.children.length > 1;
      [rest] = Editor.node(editor, at)
    )
      Transforms.removeNodes(editor, { at: [...at, 1] });
  });
}

/** The text of a link stays when the link goes. One that never had a text of its own goes with it. */
export function removeLink(editor: Editor, at: Path): void {
  const [link] = Editor.node(editor, at);
  if (isLink(link) && link.textMode) Transforms.removeNodes(editor, { at });
  else Transforms.unwrapNodes(editor, { at });
}

/** What the button and the shortcut do: a link where there is none, else none. */
export function markStrategy(editor: Editor): void {
  const link = getInline(editor);
  if (link) removeLink(editor, link[1]);
  else applyLink(editor, isCollapsed(editor) ? { textMode: true } : {});
}
